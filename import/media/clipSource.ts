/** The most frames that a clip becomes. */
export const videoImportMaxFrames = 120;

/** A clip for the host: its path where it is known, so that its bytes need not travel. */
export type ClipSource =
  | { readonly path: string; readonly bytes?: undefined; readonly fileName: string }
  | { readonly path?: undefined; readonly bytes: Uint8Array; readonly fileName: string };

/** Of a sequence's PNG frames; "palette" keeps 256 colours. */
export type FrameCompression = 'lossless' | 'palette';
