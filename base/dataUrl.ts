/** The bytes that a "data:" address holds. Throws when it is malformed. */
export function dataUrlBytes(url: string): Uint8Array {
  const comma = url.indexOf(',');
  if (comma < 0) throw new Error(`malformed data URL: ${url.slice(0, 40)}`);
  const payload = url.slice(comma + 1);
  return url.slice(0, comma).endsWith(';base64')
    ? Uint8Array.from(atob(payload), (character) => character.charCodeAt(0))
    : new TextEncoder().encode(decodeURIComponent(payload));
}
