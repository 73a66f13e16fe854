/** The most frames that a clip becomes. */
export const videoImportMaxFrames = 120;

/** More than this can neither be kept in memory beside its copies nor be packed into a filter. */
const maxSequenceBytes = 1024 ** 3;

export function refuseHugeSequence(bytes: number): void {
  if (bytes <= maxSequenceBytes) return;
  throw new Error(
    'Its frames take more than 1 GB as PNG files, which is more than a filter can hold. Shorten it or make it smaller.',
  );
}

/** A clip for the host: its path where it is known, so that its bytes need not travel. */
export type ClipSource =
  | { readonly path: string; readonly bytes?: undefined; readonly fileName: string }
  | { readonly path?: undefined; readonly bytes: Uint8Array; readonly fileName: string };

/** Of a sequence's PNG frames; "palette" keeps 256 colours. */
export type FrameCompression = 'lossless' | 'palette';
