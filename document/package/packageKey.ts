/** The 32 bytes that packages are encrypted with; never part of a message or a log line. */
export function packageKey(): Uint8Array<ArrayBuffer> {
  const packageKeyText = typeof __KELVRA_PACKAGE_KEY__ === 'string' ? __KELVRA_PACKAGE_KEY__ : '';
  const key = new TextEncoder().encode(packageKeyText);
  if (key.length !== 32) {
    throw new Error('This build has no valid package key: KELVRA_PACKAGE_KEY must be 32 bytes.');
  }
  return key;
}
