import type { EngineFailure } from './kelvraNative';

export const failure = (error: string): EngineFailure => ({ ok: false, error });

export function messageOf(error: unknown): string {
  return (error instanceof Error && error.message) || String(error);
}
