/**
 * Compares contents; the length check keeps a mere prefix from matching.
 */
export function isSameBytes(one: Uint8Array, other: Uint8Array): boolean {
  return (
    one === other || (one.length === other.length && one.every((byte, at) => byte === other[at]))
  );
}
