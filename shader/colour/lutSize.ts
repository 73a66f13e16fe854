/** The most points per axis that the runtime can represent. */
export const maxLutSize = 64;

const probedBytes = 8192;
const sizeLine = /^\s*LUT_3D_SIZE\s+(\d+)\s*$/i;

/** The declared size of a ".cube" table, read from the head of the file alone. */
export function readCubeLutSize(data: Uint8Array): number | null {
  const head = new TextDecoder().decode(data.subarray(0, probedBytes));
  for (const line of head.split(/\r\n|\n|\r/)) {
    const declared = sizeLine.exec(line);
    if (declared) {
      const size = Number(declared[1]);
      return size >= 2 ? size : null;
    }
  }
  return null;
}

export interface PngLutAtlas {
  /** Points per axis of the table. */
  readonly lutSize: number;
  /** Side of the square picture in pixels. */
  readonly atlasSize: number;
}

const pngSignature = [137, 80, 78, 71, 13, 10, 26, 10];

/** The layout of a PNG atlas by its header; whether the picture decodes is not checked. */
export function readPngLutAtlas(data: Uint8Array): PngLutAtlas | null {
  if (data.length < 24 || pngSignature.some((byte, index) => data[index] !== byte)) return null;
  const header = new DataView(data.buffer, data.byteOffset, 24);
  const atlasSize = header.getUint32(16);
  const lutSize = atlasSize / 8;
  const usable =
    header.getUint32(20) === atlasSize &&
    Number.isInteger(lutSize) &&
    lutSize >= 2 &&
    lutSize <= maxLutSize;
  return usable ? { lutSize, atlasSize } : null;
}
