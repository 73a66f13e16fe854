import type { FrameSize } from '../../bridge/engine/engineLibrary';

/** Copies RGBA pixels, taking the nearest ones where the sizes differ. */
export function copyPicture(
  from: Uint8Array,
  fromSize: FrameSize,
  to: Uint8Array,
  toSize: FrameSize,
  isMirrored: boolean,
): void {
  const { width, height } = toSize;
  const isSameSize = fromSize.width === width && fromSize.height === height;
  if (isSameSize && !isMirrored) {
    to.set(from.subarray(0, width * height * 4));
    return;
  }
  // Bytes that came through the bridge can start anywhere in their buffer.
  const source = pixelsOf(from.byteOffset % 4 === 0 ? from : from.slice());
  const target = pixelsOf(to);
  const columns = Uint32Array.from({ length: width }, (_, x) => {
    const column = Math.floor(((x + 0.5) * fromSize.width) / width);
    return isMirrored ? fromSize.width - 1 - column : column;
  });
  for (let y = 0, at = 0; y < height; y += 1) {
    const row = Math.floor(((y + 0.5) * fromSize.height) / height) * fromSize.width;
    for (let x = 0; x < width; x += 1, at += 1) target[at] = source[row + columns[x]!]!;
  }
}

function pixelsOf(bytes: Uint8Array): Uint32Array {
  return new Uint32Array(bytes.buffer, bytes.byteOffset, bytes.byteLength >> 2);
}
