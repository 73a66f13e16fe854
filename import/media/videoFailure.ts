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
  return new Error(
    kind
      ? `It is ${kind} video, which can’t be read here. Save it as MP4 with H.264 video first.`
      : reason,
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
  for (let start = 0; start + 16 <= file.size; ) {
    const head = new DataView(await file.slice(start, start + 16).arrayBuffer());
    const short = head.getUint32(0);
    const length = short === 1 ? Number(head.getBigUint64(8)) : short || file.size - start;
    if ((await readText(file, start + 4, start + 8)) === 'moov') {
      return readText(file, start, start + length);
    }
    if (length < 8) break;
    start += length;
  }
  return '';
}

const readText = async (file: Blob, start: number, end: number) =>
  new TextDecoder('latin1').decode(await file.slice(start, end).arrayBuffer());
