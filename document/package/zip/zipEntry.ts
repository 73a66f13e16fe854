import { Deflate, deflateSync } from 'fflate';
import { slicesOf } from '../../../base/byteSlices';
import type { pageBreaks } from '../../../base/pageBreaks';
import { sumOfFile } from './fileSum';
import { deflatedMethod, storedMethod } from './zipFormat';

/** A file ready to be written: its body lies in `parts`, in order. */
export interface ZipEntry {
  readonly path: string;
  readonly method: typeof storedMethod | typeof deflatedMethod;
  /** Stored files get theirs while the archive is written. */
  readonly crc?: number;
  /** Bytes of the file itself. */
  readonly size: number;
  readonly parts: readonly Uint8Array[];
}

type PageBreak = ReturnType<typeof pageBreaks>;

/** An entry that refers to the given bytes as they are. */
export function storedEntry(path: string, bytes: Uint8Array): ZipEntry {
  return { path, method: storedMethod, size: bytes.length, parts: [bytes] };
}

export async function deflatedEntry(
  path: string,
  bytes: Uint8Array,
  pageBreak: PageBreak,
): Promise<ZipEntry> {
  const isWorthIt = isWorthDeflating(bytes);
  const parts: Uint8Array[] = isWorthIt ? [] : [...uncompressedBlocks(bytes)];
  const deflate = new Deflate((part) => parts.push(part));
  if (isWorthIt) {
    for (const slice of slicesOf(bytes)) {
      deflate.push(slice);
      await pageBreak();
    }
    deflate.push(new Uint8Array(), true);
  }
  const crc = await sumOfFile(bytes, pageBreak);
  return { path, method: deflatedMethod, crc, size: bytes.length, parts };
}

/** Pictures, sounds and clips are packed already: trying again takes seconds and saves nothing. */
function isWorthDeflating(bytes: Uint8Array): boolean {
  const middle = bytes.length >> 1;
  const sample = bytes.subarray(Math.max(0, middle - 0x2000), middle + 0x2000);
  return deflateSync(sample, { level: 1 }).length <= sample.length * 0.9;
}

/** DEFLATE's form for bytes left as they are; it refers to them and copies nothing. */
function* uncompressedBlocks(bytes: Uint8Array): Generator<Uint8Array> {
  const longest = 0xffff;
  const header = (isLast: boolean, length: number) =>
    new Uint8Array([isLast ? 1 : 0, length, length >> 8, ~length, ~length >> 8]);
  const fullHeader = header(false, longest);
  let start = 0;
  for (; start + longest < bytes.length; start += longest) {
    yield fullHeader;
    yield bytes.subarray(start, start + longest);
  }
  const last = bytes.subarray(start);
  yield header(true, last.length);
  yield last;
}
