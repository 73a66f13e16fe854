import { evenSlices, largeSlice } from '../base/byteSlices';
import type { HostApi } from './channels';

type Parts = Iterable<Uint8Array> | AsyncIterable<Uint8Array>;

/** What is left to send of a large file, and under which id the host keeps the rest. */
export interface FileEnd {
  readonly end: Uint8Array;
  readonly partsId?: string;
}

/** Has the host write a file whose parts never lie in one place here. */
export async function writeLargeFile(
  host: Pick<HostApi, 'writeFile' | 'sendFilePart'>,
  path: string,
  parts: Parts,
): Promise<void> {
  const { end, partsId } = await sendAhead(host, parts);
  await host.writeFile(path, end, ...(partsId ? [partsId] : []));
}

/** Sends all of a file but its end, which is to go with the request that the file is for. */
export async function sendAhead(
  host: Pick<HostApi, 'sendFilePart'>,
  parts: Parts,
): Promise<FileEnd> {
  const id = crypto.randomUUID();
  let sending: Promise<unknown> | undefined;
  let end = new Uint8Array();
  for await (const slice of evenSlices(parts)) {
    await sending;
    if (slice.length < largeSlice) {
      end = slice;
      break;
    }
    sending = host.sendFilePart(id, slice);
    // It is awaited with the next slice; a failure until then must not count as unhandled.
    sending.catch(() => {});
  }
  await sending;
  return { end, partsId: sending && id };
}
