import { dataUrlBytes } from '../../base/dataUrl';

/** Reads a file that ships with the page; small ones are part of it, as data URLs. */
export async function readBundledBytes(url: string): Promise<Uint8Array> {
  if (url.startsWith('data:')) return dataUrlBytes(url);
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${response.status} reading ${url}`);
  return new Uint8Array(await response.arrayBuffer());
}
