let made = 0;

/** An id that no other thing has: the prefix, "_" and a random UUID. */
export function newId(prefix: string): string {
  // Missing on pages from an insecure origin.
  if (typeof globalThis.crypto?.randomUUID === 'function') {
    return `${prefix}_${crypto.randomUUID()}`;
  }
  made += 1;
  return `${prefix}_${Date.now().toString(36)}_${made.toString(36)}`;
}
