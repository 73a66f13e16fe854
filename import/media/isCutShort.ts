import { movieBoxes, readText } from './movieBoxes';

/**
 * Whether pictures are missing at a clip's end, as after a broken download. Bytes that follow the clip
 * don't matter, nor does a missing end mark.
 */
export async function isCutShort(clip: Blob): Promise<boolean> {
  if ((await readText(clip, 0, 3)) === 'GIF') {
    return isGifCutShort(new Uint8Array(await clip.arrayBuffer()));
  }
  const found = new Set<string>();
  for await (const { type, end } of movieBoxes(clip)) {
    if (end > clip.size && filmBoxes.has(type)) return true;
    found.add(type);
  }
  if (found.has('mdat')) return !found.has('moov');
  return isWebmCutShort(clip);
}

/** What a film can't be played without: its pictures and where they are. */
const filmBoxes: ReadonlySet<string> = new Set(['mdat', 'moof', 'moov']);

const gifExtension = 0x21;
const gifPicture = 0x2c;
/** Says how long the next picture shows. */
const gifTiming = 0xf9;

function isGifCutShort(bytes: Uint8Array): boolean {
  const coloursLength = (flags = 0) => (flags & 0x80 ? 6 << (flags & 7) : 0);
  let at = 13 + coloursLength(bytes[10]);
  let awaitsPicture = false;
  while (at < bytes.length) {
    if (bytes[at] === gifExtension) {
      awaitsPicture ||= bytes[at + 1] === gifTiming;
      at += 2;
    } else if (bytes[at] === gifPicture) {
      awaitsPicture = false;
      at += 11 + coloursLength(bytes[at + 9]);
    } else {
      // The end mark, or what players take for it.
      return false;
    }
    while (bytes[at]) at += bytes[at]! + 1;
    at += 1;
  }
  return at > bytes.length || awaitsPicture;
}

const webmHead = 0x1a45dfa3;
const webmSegment = 0x18538067;
const webmPictures = 0x1f43b675;

/** A recording doesn't say how long it is: it is cut short only where a part of it is that says so. */
async function isWebmCutShort(clip: Blob): Promise<boolean> {
  const head = await readElement(clip, 0);
  const segment = head.id === webmHead && head.end ? await readElement(clip, head.end) : undefined;
  if (segment?.id !== webmSegment) return false;
  const isSized = segment.end > 0;
  if (isSized && segment.end <= clip.size) return false;
  let hasPictures = false;
  let at = segment.start;
  while (at + 4 <= clip.size) {
    const { id, end } = await readElement(clip, at);
    // What follows the pictures only lists them, for players that jump about.
    if (hasPictures && id !== webmPictures) return false;
    hasPictures = id === webmPictures;
    if (!end) break;
    at = end;
  }
  return isSized || at > clip.size;
}

/** What stands at a place of a WebM file. Its end is 0 where the file doesn't tell. */
async function readElement(clip: Blob, at: number) {
  const bytes = new Uint8Array(16);
  bytes.set(new Uint8Array(await clip.slice(at, at + bytes.length).arrayBuffer()));
  const view = new DataView(bytes.buffer);
  // All parts that matter here have names of four bytes; the others are fillers.
  const nameLength = Math.min(4, Math.clz32(bytes[0]!) - 23);
  const { start, length } = readLength(view, nameLength);
  return {
    id: view.getUint32(0),
    start: at + start,
    end: length === null ? 0 : at + start + length,
  };
}

/** Takes one to eight bytes; the first bit that is set says how many. */
function readLength(view: DataView, at: number): { start: number; length: number | null } {
  const bytes = Math.clz32(view.getUint8(at)) - 23;
  const start = at + bytes;
  if (bytes > 8) return { start, length: null };
  let length = view.getUint8(at) & (0xff >> bytes);
  let isKnown = length !== 0xff >> bytes;
  for (let i = at + 1; i < start; i++) {
    const byte = view.getUint8(i);
    length = length * 256 + byte;
    if (byte !== 0xff) isKnown = true;
  }
  return { start, length: isKnown ? length : null };
}
