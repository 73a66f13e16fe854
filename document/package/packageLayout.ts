type Bytes = Uint8Array<ArrayBuffer>;

/** "KELV", then the format version. */
export const packageMagic = [0x4b, 0x45, 0x4c, 0x56, 1] as const;
export const blockLength = 16;
/** Magic, version and initialisation vector, which is as long as a block; the ciphertext follows. */
export const headerLength = packageMagic.length + blockLength;
/** How finely packages are compared: reading a little more than the change does no harm. */
const comparedSlice = 2 << 20;

export async function readBytes(file: Blob, start: number, length: number): Promise<Bytes> {
  return new Uint8Array(await file.slice(start, start + length).arrayBuffer());
}

/**
 * How much of its start a package shares with an earlier one. Each block depends on all before it:
 * where the two agree in a block, they agree up to there.
 */
export async function sharedBytes(file: Blob, earlier: Blob): Promise<number> {
  const isShared = async (end: number) => {
    const [one, other] = await Promise.all(
      [file, earlier].map((blob) => readBytes(blob, end - blockLength, blockLength)),
    );
    return one!.every((byte, at) => byte === other![at]);
  };
  if (!(await isShared(headerLength))) return 0;
  let shared = 0;
  let end = Math.ceil((Math.min(file.size, earlier.size) - headerLength) / comparedSlice);
  while (end - shared > 1) {
    const middle = (shared + end) >> 1;
    if (await isShared(headerLength + middle * comparedSlice)) shared = middle;
    else end = middle;
  }
  return headerLength + shared * comparedSlice;
}
