/*
 * Encodes raw 8-bit RGB or RGBA pixels as a complete PNG in memory. The rows are filtered first
 * and then deflated together, and each part of the file is wrapped as a chunk with its length and
 * checksum before all are joined behind the signature.
 */
import { zlibSync } from 'fflate';

/**
 * From channels in a pixel to PNG's colour type: 2 is plain RGB, 6 is RGB with alpha.
 */
const colourTypes = { 3: 2, 4: 6 } as const;

/** Writes 8-bit pixels, smaller than a canvas would: plain shapes repeat from row to row. */
export function pngFile(
  width: number,
  height: number,
  channels: 3 | 4,
  pixels: Uint8Array | Uint8ClampedArray,
): Uint8Array {
  const stride = width * channels;
  // A filter byte precedes each row, so a row of 2 RGB pixels takes 7 bytes. The array starts as
  // zeros, which already means filter 0 and an empty row of differences.
  const rows = new Uint8Array(height * (stride + 1));
  for (let row = 0; row < height; row++) {
    const from = row * stride;
    const repeats =
      row > 0 &&
      pixels.subarray(from, from + stride).every((byte, i) => byte === pixels[from - stride + i]);
    const at = row * (stride + 1);
    // Filter 2 stores differences from the row above: nothing but zeros here.
    if (repeats) rows[at] = 2;
    else rows.set(pixels.subarray(from, from + stride), at + 1);
  }
  const header = new Uint8Array(13);
  new DataView(header.buffer).setUint32(0, width);
  new DataView(header.buffer).setUint32(4, height);
  // The last three bytes stay 0: deflate, the standard filters, no interlacing.
  header.set([8, colourTypes[channels]], 8);
  const chunks = [
    Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a),
    chunk('IHDR', header),
    chunk('IDAT', zlibSync(rows, { level: 9 })),
    chunk('IEND', new Uint8Array()),
  ];
  return Uint8Array.from(chunks.flatMap((part) => [...part]));
}

function chunk(type: string, data: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(data.length + 12);
  const view = new DataView(bytes.buffer);
  view.setUint32(0, data.length);
  bytes.set(new TextEncoder().encode(type), 4);
  bytes.set(data, 8);
  // The checksum covers type and data but not the length in front of them.
  view.setUint32(data.length + 8, checksum(bytes.subarray(4, data.length + 8)));
  return bytes;
}

/** CRC-32. */
function checksum(bytes: Uint8Array): number {
  let crc = -1;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
  }
  // The shift by 0 makes the result unsigned.
  return ~crc >>> 0;
}
