import type { KelvraNative } from './kelvraNative';

/** The page's one way to the engine; null outside the desktop program. */
export function getNativeBridge(): KelvraNative | null {
  return globalThis.window?.kelvraNative ?? null;
}
