/*
 * Adds up the uncompressed bytes and the entries of a built package, with its assets and its
 * manifest measured apart.
 */
import type { PackageContents } from '../packageContents';

export interface PackageTotals {
  readonly assetBytes: number;
  readonly manifestBytes: number;
  readonly totalBytes: number;
  /** The manifest counts as one. */
  readonly entryCount: number;
}

/** What a built package holds, before compression. */
export function packageTotals({ manifest, assets }: PackageContents): PackageTotals {
  // Assets that share a path count once, as the map holds one value for each path.
  const assetBytes = byteLengthOf(assets.values());
  // The indentation counts too, and so does each extra UTF-8 byte of a character beyond ASCII.
  const manifestBytes = utf8ByteLength(JSON.stringify(manifest, null, 2));
  const totalBytes = assetBytes + manifestBytes;
  return { assetBytes, manifestBytes, totalBytes, entryCount: assets.size + 1 };
}

export function utf8ByteLength(text: string): number {
  return new TextEncoder().encode(text).byteLength;
}

export function byteLengthOf(contents: Iterable<Uint8Array>): number {
  let bytes = 0;
  for (const { byteLength } of contents) bytes += byteLength;
  return bytes;
}
