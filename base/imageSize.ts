/**
 * Finds the size of a PNG, JPEG or WebP picture from its header, without decoding it.
 * sniffImageSize tries one reader after another; a reader answers undefined when the bytes aren't
 * its format, which lets the next one try. A size with a side of 0 counts as none. readPngSize
 * takes PNG alone and answers null instead of undefined.
 */
export interface ImageSize {
  readonly width: number;
  readonly height: number;
}

type SizeReader = (view: DataView) => ImageSize | undefined;

const pngStart = 0x89504e47;
const riff = 0x52494646;
const webp = 0x57454250;

/** An image's pixels across and down, from its first bytes; undefined for other and damaged files. */
export function sniffImageSize(bytes: Uint8Array): ImageSize | undefined {
  // A DataView throws when read past its end. This covers the first read for JPEG; the other
  // readers test for the greater length they need.
  if (bytes.byteLength < 16) return undefined;
  const view = viewOf(bytes);
  return unlessEmpty(readPngHeader(view) ?? readJpegSize(view) ?? readWebpSize(view));
}

export function readPngSize(bytes: Uint8Array): ImageSize | null {
  return unlessEmpty(readPngHeader(viewOf(bytes))) ?? null;
}

/**
 * The bytes may be a part of a larger buffer, so their offset has to go along.
 */
const viewOf = (bytes: Uint8Array) =>
  new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

const unlessEmpty = (size: ImageSize | undefined) =>
  size && size.width > 0 && size.height > 0 ? size : undefined;

function readPngHeader(view: DataView): ImageSize | undefined {
  if (view.byteLength < 24 || view.getUint32(0) !== pngStart) return undefined;
  return { width: view.getUint32(16), height: view.getUint32(20) };
}

/** Walks the segments to the one that starts the frame. */
function readJpegSize(view: DataView): ImageSize | undefined {
  if (view.getUint16(0) !== 0xffd8) return undefined;
  let offset = 2;
  while (offset + 9 < view.byteLength) {
    // Steps over stray bytes until the next possible marker.
    if (view.getUint8(offset) !== 0xff) {
      offset += 1;
      continue;
    }
    if (startsFrame(view.getUint8(offset + 1))) {
      // The height is stored before the width.
      return { width: view.getUint16(offset + 7), height: view.getUint16(offset + 5) };
    }
    const length = view.getUint16(offset + 2);
    if (length < 2) return undefined;
    // The length counts its own two bytes but not the two of the marker: a length of 16 moves on
    // by 18.
    offset += 2 + length;
  }
  return undefined;
}

/** C4, C8 and CC lie among the frame markers and are tables. */
const startsFrame = (marker: number) =>
  marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

function readWebpSize(view: DataView): ImageSize | undefined {
  if (view.byteLength < 30 || view.getUint32(0) !== riff || view.getUint32(8) !== webp) {
    return undefined;
  }
  const chunk = String.fromCharCode(...[12, 13, 14, 15].map((offset) => view.getUint8(offset)));
  return webpReaders.get(chunk)?.(view);
}

const webpReaders: ReadonlyMap<string, SizeReader> = new Map([
  [
    'VP8 ',
    (view) => ({
      width: view.getUint16(26, true) & 0x3fff,
      height: view.getUint16(28, true) & 0x3fff,
    }),
  ],
  [
    'VP8L',
    (view) => {
      // Each side takes 14 bits and is stored less one, so 99 means 100 pixels.
      const packed = view.getUint32(21, true);
      return { width: (packed & 0x3fff) + 1, height: ((packed >>> 14) & 0x3fff) + 1 };
    },
  ],
  ['VP8X', (view) => ({ width: readUint24(view, 24) + 1, height: readUint24(view, 27) + 1 })],
]);

/**
 * The lowest byte comes first: 7f 07 00 is 1919, which VP8X reads as 1920 pixels.
 */
const readUint24 = (view: DataView, offset: number) =>
  view.getUint16(offset, true) | (view.getUint8(offset + 2) << 16);
