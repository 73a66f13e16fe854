/** Thousands of bits a second, by the frame header's number; the other ones are no frames. */
const bitrates = {
  full: [32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  half: [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
};
const sampleRates = [44_100, 48_000, 32_000];
/** By how much the later versions of the format divide these rates; there is no version 1. */
const rateDivisors = [4, 0, 2, 1];

/** Encoders leave some padding before the first frame, but never this much. */
const farthestFrame = 65_536;

const text = (bytes: Uint8Array, start: number, end: number) =>
  String.fromCharCode(...bytes.subarray(start, end));

/** Whether a WAV, MP3 or FLAC file holds any sound, going by its data and not by its name. */
export function holdsSound(bytes: Uint8Array): boolean {
  const sound = bytes.subarray(tagsLength(bytes));
  return holdsWav(sound) || holdsFlac(sound) || holdsMp3(sound);
}

/** Only MP3 files are meant to begin with tags: in front of other sounds, they keep some players out. */
export function withoutForeignTags(bytes: Uint8Array): Uint8Array {
  const sound = bytes.subarray(tagsLength(bytes));
  return holdsWav(sound) || holdsFlac(sound) ? sound : bytes;
}

const holdsFlac = (bytes: Uint8Array) => text(bytes, 0, 4) === 'fLaC' && bytes.length > 42;

function holdsWav(bytes: Uint8Array): boolean {
  if (!/^(RIFF|RF64)$/.test(text(bytes, 0, 4)) || text(bytes, 8, 12) !== 'WAVE') return false;
  const words = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  for (let offset = 12; offset + 8 < bytes.length; ) {
    if (text(bytes, offset, offset + 4) === 'data') return true;
    const length = words.getUint32(offset + 4, true);
    offset += 8 + length + (length % 2);
  }
  return false;
}

/** Two frames in a row: any other data may hold what looks like one. */
function holdsMp3(bytes: Uint8Array): boolean {
  const end = Math.min(bytes.length, farthestFrame);
  for (let offset = 0; offset < end; offset += 1) {
    const length = frameLength(bytes, offset);
    if (length && frameLength(bytes, offset + length)) return true;
  }
  return false;
}

/** Titles and a cover picture may stand before the sound, in one tag or several. */
function tagsLength(bytes: Uint8Array): number {
  let end = 0;
  while (text(bytes, end, end + 3) === 'ID3') {
    const size = bytes.subarray(end + 6, end + 10);
    const hasFooter = (bytes[end + 5]! & 16) !== 0;
    end += size.reduce((length, byte) => length * 128 + (byte & 127), 0) + (hasFooter ? 20 : 10);
  }
  return end;
}

/** Zero where no frame starts. */
function frameLength(bytes: Uint8Array, offset: number): number {
  const [sync, kind = 0, rates = 0] = bytes.subarray(offset, offset + 3);
  const version = (kind >> 3) & 3;
  const isFrame = sync === 0xff && kind >= 0xe0 && ((kind >> 1) & 3) === 1;
  const isFull = version === 3;
  const bitrate = bitrates[isFull ? 'full' : 'half'][(rates >> 4) - 1];
  const sampleRate = sampleRates[(rates >> 2) & 3];
  const divisor = rateDivisors[version];
  if (!isFrame || !bitrate || !sampleRate || !divisor) return 0;
  const padding = (rates >> 1) & 1;
  return Math.floor(((isFull ? 144_000 : 72_000) * bitrate * divisor) / sampleRate) + padding;
}
