type Bytes = Uint8Array<ArrayBuffer>;

/** What a page can work through between two breaks. */
const smallSlice = 1 << 20;
/** Enough for full speed, and little beside a large file. */
export const largeSlice = 8 << 20;

export function* slicesOf(bytes: Uint8Array): Generator<Uint8Array> {
  for (let at = 0; at < bytes.length; at += smallSlice) yield bytes.subarray(at, at + smallSlice);
}

/** Reads a file of any size without ever holding all of it. */
export async function* slicesOfFile(file: Blob, from = 0): AsyncGenerator<Bytes> {
  for (let at = from; at < file.size; at += largeSlice) {
    yield new Uint8Array(await file.slice(at, at + largeSlice).arrayBuffer());
  }
}

/**
 * Joins small parts and cuts large ones: every slice but the last is full. Full ones take turns in two
 * buffers, so each must be done with when the next but one is asked for.
 */
export async function* evenSlices(
  parts: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
): AsyncGenerator<Bytes> {
  let slice = new Uint8Array(largeSlice);
  let other: Bytes | undefined;
  let filled = 0;
  for await (const part of parts) {
    for (let done = 0; done < part.length; ) {
      const piece = part.subarray(done, done + largeSlice - filled);
      slice.set(piece, filled);
      done += piece.length;
      filled += piece.length;
      if (filled < largeSlice) continue;
      yield slice;
      [slice, other] = [other ?? new Uint8Array(largeSlice), slice];
      filled = 0;
    }
  }
  if (filled > 0) yield slice.slice(0, filled);
}
