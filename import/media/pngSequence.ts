/*
 * Turns the files of a folder into a sequence of PNG frames, picked by name and put in playing
 * order. Validation looks at the names alone and can run before the costlier reading, which loads
 * each frame into memory. Both treat a folder without PNG names as an error, with the same words.
 */
import type { ImageSize } from '../../base/imageSize';

export interface PngSequence extends ImageSize {
  readonly frames: readonly Uint8Array[];
  readonly frameCount: number;
  readonly fps: number;
  readonly loop: boolean;
  readonly folderName: string;
}

export interface PngSequenceValidation {
  readonly valid: boolean;
  readonly errors: readonly string[];
  readonly warnings: readonly string[];
}

const noFrames = 'No PNG files found in folder';
/**
 * Still without a warning at 300 frames; 301 bring one.
 */
const heavyFrameCount = 300;

export const isPngName = (name: string) => /\.png$/i.test(name);

/** By numeric runs, so that f2 comes before f10. */
export const compareFrameNames = (a: string, b: string) =>
  a.localeCompare(b, 'en', { numeric: true });

/**
 * Names without digits count as 0 and so come first; "cam2_10" counts as 2, not 10.
 */
const frameNumber = ({ name }: File) => Number(/\d+/.exec(name)?.[0] ?? 0);

/** In place, by the first number of each name; the rest of the name decides between equal ones. */
export function sortFramesByNumber(files: File[]): File[] {
  return files.sort((a, b) => frameNumber(a) - frameNumber(b) || compareFrameNames(a.name, b.name));
}

export async function readPngSequence(
  files: readonly File[],
  folderName: string,
  fps = 24,
  loop = true,
): Promise<PngSequence> {
  // The filter makes a new array, so sorting in place leaves the caller's files in their order.
  const pngs = sortFramesByNumber(files.filter(({ name }) => isPngName(name)));
  const [first] = pngs;
  if (!first) throw new Error(noFrames);
  // The first frame's size is given for the whole sequence; the others are read but not decoded.
  const size = await readImageSize(first);
  const frames: Uint8Array[] = [];
  for (const file of pngs) frames.push(new Uint8Array(await file.arrayBuffer()));
  return { frames, frameCount: frames.length, fps, loop, ...size, folderName };
}

/** Decodes the whole picture, so that a damaged one is found out. */
export async function readImageSize(picture: Blob): Promise<ImageSize> {
  const bitmap = await createImageBitmap(picture).catch(() => {
    throw new Error('Failed to load image');
  });
  // Read before closing, which sets both sides to 0.
  const { width, height } = bitmap;
  bitmap.close();
  return { width, height };
}

export function validatePngSequence(files: readonly File[]): PngSequenceValidation {
  const names = files.map(({ name }) => name).filter(isPngName);
  if (names.length === 0) return { valid: false, errors: [noFrames], warnings: [] };
  // A condition that doesn't hold leaves false in the list, which the filter at the end takes out.
  // Warnings don't make a sequence invalid.
  const warnings = [
    names.length < 2 && 'Sequence has less than 2 frames - consider using a single image instead',
    names.length > heavyFrameCount &&
      `Sequence has ${names.length} frames - large sequences may impact performance`,
    !names.every((name) => /\d/.test(name)) &&
      'Some files do not contain numbers - frame order may be incorrect',
  ].filter((warning) => warning !== false);
  return { valid: true, errors: [], warnings };
}
