/*
 * Wraps an error text as a failed engine result.
 */
import type { EngineFailure } from './kelvraNative';

export const failure = (error: string): EngineFailure => ({ ok: false, error });
