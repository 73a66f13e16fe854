import type { HostApi } from '../bridge/channels';
import { evenSlices, largeSlice } from './byteSlices';

/** Has the host write a file whose parts never lie in one place here: all but its end goes ahead. */
export async function writeLargeFile(
  host: Pick<HostApi, 'writeFile' | 'sendFilePart'>,
  path: string,
  parts: Iterable<Uint8Array> | AsyncIterable<Uint8Array>,
): Promise<void> {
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
  await host.writeFile(path, end, ...(sending ? [id] : []));
}
