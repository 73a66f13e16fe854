/** One table for each of sixteen byte positions, so that a step takes sixteen bytes at once. */
const tables = buildTables();

function buildTables(): Int32Array {
  const tables = new Int32Array(16 * 256);
  for (let byte = 0; byte < 256; byte++) {
    let crc = byte;
    for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
    tables[byte] = crc;
  }
  for (let at = 256; at < tables.length; at++) {
    const previous = tables[at - 256]!;
    tables[at] = tables[previous & 255]! ^ (previous >>> 8);
  }
  return tables;
}

/** CRC-32 of the bytes; pass the result so far to go on with the next part of a file. */
export function crc32(bytes: Uint8Array, previous = 0): number {
  const unaligned = Math.min(-bytes.byteOffset & 3, bytes.length);
  const steps = (bytes.length - unaligned) >> 4;
  if (steps === 0) return ~crcByByte(~previous, bytes, 0, bytes.length) >>> 0;
  const words = new Int32Array(bytes.buffer, bytes.byteOffset + unaligned, steps * 4);
  const head = crcByByte(~previous, bytes, 0, unaligned);
  return ~crcByByte(crcByWords(head, words), bytes, unaligned + steps * 16, bytes.length) >>> 0;
}

function crcByByte(crc: number, bytes: Uint8Array, start: number, end: number): number {
  for (let at = start; at < end; at++) crc = tables[(crc ^ bytes[at]!) & 255]! ^ (crc >>> 8);
  return crc;
}

// Written out: a loop over the four words runs at a third of the speed.
function crcByWords(crc: number, words: Int32Array): number {
  const t = tables;
  for (let at = 0; at < words.length; at += 4) {
    const a = words[at]! ^ crc;
    const b = words[at + 1]!;
    const c = words[at + 2]!;
    const d = words[at + 3]!;
    crc =
      t[3840 + (a & 255)]! ^
      t[3584 + ((a >>> 8) & 255)]! ^
      t[3328 + ((a >>> 16) & 255)]! ^
      t[3072 + (a >>> 24)]! ^
      t[2816 + (b & 255)]! ^
      t[2560 + ((b >>> 8) & 255)]! ^
      t[2304 + ((b >>> 16) & 255)]! ^
      t[2048 + (b >>> 24)]! ^
      t[1792 + (c & 255)]! ^
      t[1536 + ((c >>> 8) & 255)]! ^
      t[1280 + ((c >>> 16) & 255)]! ^
      t[1024 + (c >>> 24)]! ^
      t[768 + (d & 255)]! ^
      t[512 + ((d >>> 8) & 255)]! ^
      t[256 + ((d >>> 16) & 255)]! ^
      t[d >>> 24]!;
  }
  return crc;
}
