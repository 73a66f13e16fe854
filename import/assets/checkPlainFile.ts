import { type ImageSize, sniffImageSize } from '../../base/imageSize';
import { withoutExtension } from '../../base/paths';
import { pictureFormat, picturesReadEverywhere } from '../../base/pictureFormat';
import { fileExtension } from '../../document/package/assetKind';
import { crc32 } from '../../document/package/zip/crc32';
import type { ProjectAssetType } from '../../document/projectRecord';
import { normaliseAssetType } from '../../document/rules/assetTypeWords';
import { checkAssetFormat } from '../../document/rules/checkAssetFormat';
import { isWholeFont } from '../media/fontData';
import { readImageSize } from '../media/pngSequence';
import { holdsSound } from '../media/soundData';
import { type GivenFile, ImportRefusal } from './importedFile';

/** Browsers stop a little further on, at two gigabytes of colours. */
const mostPixels = 2 ** 28;

/** Refuses a file that the engine can't use as this kind. Gives the size of a picture. */
export async function checkPlainFile(
  { fileName, data }: GivenFile,
  type: ProjectAssetType,
): Promise<ImageSize | undefined> {
  const refuse = (reason: string) => new ImportRefusal(`Could not import ${fileName}`, reason);
  const kind = normaliseAssetType(type);
  const name = withoutExtension(fileName);
  const path = kind === 'texture' ? honestName(fileName, data) : fileName;
  const issue = checkAssetFormat(kind, name, path, false, { target: 'asset', pointer: '' });
  if (issue?.severity === 'blocker') throw refuse(issue.message);
  // Text that is saved with two bytes a letter can't be run either.
  if ((type === 'script' || type === 'shader') && data.includes(0)) {
    throw refuse('It is no text. Save it as plain text (UTF-8).');
  }
  if (kind === 'audio' && !holdsSound(data)) {
    throw refuse('It holds no sound that can be read. The file may be damaged.');
  }
  if (kind === 'font' && !isWholeFont(data)) {
    throw refuse('It holds no font that can be read. The file may be damaged.');
  }
  if (kind !== 'texture') return undefined;
  const size = await readImageSize(new Blob([data as BlobPart])).catch(() => undefined);
  if (size && isPngCutShort(data)) {
    throw refuse('The picture ends too early, as after a broken download. Get the whole file.');
  }
  // Of other kinds of pictures only the engine knows whether they are whole.
  if (size || !picturesReadEverywhere.has(fileExtension(fileName))) return size;
  const { width = 0, height = 0 } = sniffImageSize(data) ?? {};
  throw refuse(
    width * height > mostPixels && !isPngHeadDamaged(data)
      ? `The picture is too large: ${width}×${height} pixels. Make it smaller first.`
      : 'The picture could not be decoded. The file may be damaged.',
  );
}

/** Pictures from the web often come under an extension that the engine would trust. */
function honestName(fileName: string, data: Uint8Array): string {
  const format = pictureFormat(data);
  const isOther = format === 'WebP' || format === 'AVIF';
  return isOther ? `${withoutExtension(fileName)}.${format.toLowerCase()}` : fileName;
}

/** Of an animated PNG browsers show what there is, but phones need its end. */
function isPngCutShort(data: Uint8Array): boolean {
  if (pictureFormat(data) !== 'PNG') return false;
  const view = new DataView(data.buffer, data.byteOffset, data.byteLength);
  for (let at = 8; at + 8 <= data.length; at += 12 + view.getUint32(at)) {
    if (view.getUint32(at + 4) === pngEnd) return false;
  }
  return true;
}

/** "IEND" */
const pngEnd = 0x49454e44;

/** Its size may be any number then. */
function isPngHeadDamaged(data: Uint8Array): boolean {
  if (pictureFormat(data) !== 'PNG') return false;
  const [start, end] = [12, 29];
  if (data.length < end + 4) return true;
  const sum = new DataView(data.buffer, data.byteOffset).getUint32(end);
  return crc32(data.subarray(start, end)) !== sum;
}
