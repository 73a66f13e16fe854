import { isCutShort } from './isCutShort';
import { movieBoxes, readText } from './movieBoxes';

/** By the codes that QuickTime and MP4 files give them. */
const videoKinds: readonly (readonly [codes: RegExp, name: string])[] = [
  [/^(hvc1|hev1)$/, 'H.265 (HEVC)'],
  [/^(dvh1|dvhe)$/, 'Dolby Vision'],
  [/^ap(cn|ch|cs|co|4h|4x)$/, 'Apple ProRes'],
  [/^AVd[nh]$/, 'DNxHD'],
  [/^mp4v$/, 'MPEG-4 Part 2'],
  [/^(jpeg|mjp[ab])$/, 'Motion JPEG'],
];

/** Why a clip doesn't open: its kind and what to do about that, or else the given reason. */
export async function videoFailure(file: Blob, reason: string): Promise<Error> {
  const kind = await findVideoKind(file).catch(() => undefined);
  if (kind) {
    return new Error(
      `It is ${kind} video, which can’t be read here. Save it as MP4 with H.264 video first.`,
    );
  }
  // Cameras write what a player needs first at the very end.
  const isHalf = await isCutShort(file).catch(() => false);
  return new Error(
    isHalf ? 'The file ends before the clip does, as after a broken download.' : reason,
  );
}

async function findVideoKind(file: Blob): Promise<string | undefined> {
  if (/^RIFF.{4}AVI/s.test(await readText(file, 0, 12))) return 'AVI';
  const [, ...codes] = (await readFileIndex(file)).split(/stsd.{12}/s);
  return codes
    .map((code) => videoKinds.find(([known]) => known.test(code.slice(0, 4)))?.[1])
    .find(Boolean);
}

/** The part that says what is in the film; cameras write it at the end. */
async function readFileIndex(file: Blob): Promise<string> {
  for await (const { type, start, end } of movieBoxes(file)) {
    if (type === 'moov') return readText(file, start, end);
  }
  return '';
}
