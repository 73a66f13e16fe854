import { movieBoxes } from './movieBoxes';

/** Whether a clip ends before its own length says, as after a broken download. */
export async function isCutShort(clip: Blob): Promise<boolean> {
  for await (const { end } of movieBoxes(clip)) if (end > clip.size) return true;
  const start = new Uint8Array(await clip.slice(0, 4096).arrayBuffer());
  if (String.fromCharCode(...start.subarray(0, 3)) === 'GIF') {
    const end = new Uint8Array(await clip.slice(-1024).arrayBuffer());
    return end.findLast((byte) => byte !== 0) !== gifEnd;
  }
  return endOfWebm(start) > clip.size;
}

const gifEnd = 0x3b;
const webmHead = 0x1a45dfa3;
const webmSegment = 0x18538067;

/** Zero for any other file, and for recordings, which don't say how long they are. */
function endOfWebm(start: Uint8Array): number {
  const view = new DataView(start.buffer);
  const isWebm = start.length > 12 && view.getUint32(0) === webmHead;
  const head = isWebm ? endOfElement(view, 4) : 0;
  const hasSegment = head > 0 && head + 12 <= start.length && view.getUint32(head) === webmSegment;
  return hasSegment ? endOfElement(view, head + 4) : 0;
}

/** An element's length takes one to eight bytes; the first bit that is set says how many. */
function endOfElement(view: DataView, at: number): number {
  const bytes = Math.clz32(view.getUint8(at)) - 23;
  if (bytes > 8) return 0;
  let length = view.getUint8(at) & (0xff >> bytes);
  let isKnown = length !== 0xff >> bytes;
  for (let i = 1; i < bytes; i++) {
    const byte = view.getUint8(at + i);
    length = length * 256 + byte;
    if (byte !== 0xff) isKnown = true;
  }
  return isKnown ? at + bytes + length : 0;
}
