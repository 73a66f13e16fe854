import { slicesOf } from '../../../base/byteSlices';
import type { pageBreaks } from '../../../base/pageBreaks';
import { crc32 } from './crc32';

const sums = new WeakMap<Uint8Array, number>();

/** The CRC-32 of a file. Files are replaced, never changed, so each is read for it only once. */
export async function sumOfFile(
  bytes: Uint8Array,
  pageBreak: ReturnType<typeof pageBreaks>,
): Promise<number> {
  const known = sums.get(bytes);
  if (known !== undefined) return known;
  let crc = 0;
  for (const slice of slicesOf(bytes)) {
    crc = crc32(slice, crc);
    await pageBreak();
  }
  sums.set(bytes, crc);
  return crc;
}
