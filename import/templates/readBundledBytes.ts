/** Reads a file that ships with the page; small ones are part of it, as data URLs. */
export async function readBundledBytes(url: string): Promise<Uint8Array> {
  if (url.startsWith('data:')) return dataUrlBytes(url);
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${response.status} reading ${url}`);
  return new Uint8Array(await response.arrayBuffer());
}

function dataUrlBytes(url: string): Uint8Array {
  const comma = url.indexOf(',');
  if (comma < 0) throw new Error(`malformed data URL: ${url.slice(0, 40)}`);
  const payload = url.slice(comma + 1);
  return url.slice(0, comma).endsWith(';base64')
    ? Uint8Array.from(atob(payload), (character) => character.charCodeAt(0))
    : new TextEncoder().encode(decodeURIComponent(payload));
}
