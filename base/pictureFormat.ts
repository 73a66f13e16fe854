const starts = [
  ['PNG', /^\x89PNG/],
  ['JPEG', /^\xff\xd8/],
  ['WebP', /^RIFF.{4}WEBP/s],
  ['AVIF', /^.{4}ftypavi/s],
  ['KTX', /^\xabKTX/],
] as const;

export type PictureFormat = (typeof starts)[number][0];

/** What a picture really is, whatever its name says; undefined for kinds that are not told apart. */
export function pictureFormat(bytes: Uint8Array): PictureFormat | undefined {
  const start = String.fromCharCode(...bytes.subarray(0, 12));
  return starts.find(([, pattern]) => pattern.test(start))?.[0];
}

/** Kinds that a browser decodes as phones do: what it can't read of them is damaged. */
export const picturesReadEverywhere: ReadonlySet<string> = new Set(['png', 'jpg', 'jpeg', 'bmp']);
