/*
 * Puts a GLB together from a document and its chunks. Binary data are first compacted along with
 * the JSON, then each chunk is written with its header and padding. All lengths are worked out
 * beforehand, so the file is allocated just once.
 */
import { compactGltf } from './compactGltf';
import type { GltfDocument } from './glbJson';
import { type GlbChunk, glbJsonChunkType, glbMagic } from './readGltf';

/**
 * Chunks end at multiples of 4: a length of 5 becomes 8, and 8 stays 8.
 */
const paddedLength = (length: number) => Math.ceil(length / 4) * 4;
/**
 * Spaces after JSON do no harm to a parser, whereas zeros would make the text invalid.
 */
const space = 0x20;

/**
 * Writes a GLB with an edited document. Data that the document no longer refers to are left out.
 * @param chunks as they were read, the old JSON chunk first
 */
export function writeGlb(
  json: GltfDocument,
  chunks: readonly GlbChunk[],
  version: number,
): Uint8Array {
  const [, binary, ...others] = chunks;
  const compacted = binary && compactGltf(json, binary.data);
  const text = new TextEncoder().encode(JSON.stringify(compacted?.json ?? json));
  const written = [
    { type: glbJsonChunkType, pieces: [{ at: 0, data: text }], length: text.length, filler: space },
    ...(binary && compacted ? [{ type: binary.type, ...compacted.binary, filler: 0 }] : []),
    ...others.map(({ type, data }) => ({
      type,
      pieces: [{ at: 0, data }],
      length: data.length,
      filler: 0,
    })),
  ];

  // 12 bytes for the file's header and 8 for each chunk's: chunks of 5 and 8 bytes give 12 + 16 +
  // 16 = 44.
  const total = written.reduce((sum, { length }) => sum + 8 + paddedLength(length), 12);
  const file = new Uint8Array(total);
  const words = new DataView(file.buffer);
  words.setUint32(0, glbMagic, true);
  words.setUint32(4, version, true);
  words.setUint32(8, total, true);
  let offset = 12;
  for (const { type, pieces, length, filler } of written) {
    const padded = paddedLength(length);
    words.setUint32(offset, padded, true);
    words.setUint32(offset + 4, type, true);
    for (const { at, data } of pieces) file.set(data, offset + 8 + at);
    file.fill(filler, offset + 8 + length, offset + 8 + padded);
    offset += 8 + padded;
  }
  return file;
}
