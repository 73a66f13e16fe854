/*
 * Checks that picked PNG files fit together, puts them in frame order and makes them one looping
 * sequence.
 */
import { readPngSize } from '../../base/imageSize';
import { compareFrameNames, isPngName } from '../media/pngSequence';
import { type GivenFile, ImportRefusal, type PreparedImport } from './importedFile';
import { sequenceAsset, totalBytes, uniqueSequenceName } from './sequences';

/** Several PNG files that were picked together: the frames of one sequence. */
export function prepareFrameSet(files: readonly GivenFile[]): PreparedImport {
  if (!files.every(({ fileName }) => isPngName(fileName))) {
    throw new ImportRefusal(
      'Choose one clip or a set of PNG frames',
      'A PNG sequence cannot contain video or non-PNG files.',
    );
  }
  // Sorts a copy, as the order of picking says nothing about the frames. The first one in order
  // also names the sequence.
  const sorted = files.toSorted((a, b) => compareFrameNames(a.fileName, b.fileName));
  const frames = sorted.map(({ data }) => data);
  // Sizes are read from the bytes, so a file that merely has a PNG name fails below.
  const sizes = frames.map(readPngSize);
  const [size] = sizes;
  if (
    !size ||
    !sizes.every((other) => other?.width === size.width && other.height === size.height)
  ) {
    throw new ImportRefusal(
      'The PNG frames do not form one sequence',
      'Every frame must be a valid PNG with the same width and height.',
    );
  }
  const base = uniqueSequenceName(withoutFrameNumber(sorted[0]!.fileName) || 'png_sequence');
  // Separate pictures carry no timing, so the rate is fixed here.
  const sequence = { frames, ...size, fps: 24, loop: true };
  const file = { fileSize: totalBytes(frames), mimeType: 'image/png-sequence' };
  return { asset: sequenceAsset(base, sequence, file) };
}

/**
 * "walk_0001.png" loses its number, then the separator, and gives "walk". "0001.png" gives an
 * empty text, for which the caller has a fallback.
 */
const withoutFrameNumber = (fileName: string) =>
  fileName.replace(/\d*\.png$/i, '').replace(/[_\-.\s]+$/, '');
