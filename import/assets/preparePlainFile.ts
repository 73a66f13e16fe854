import { assetKindForFileName, fileExtension } from '../../document/package/assetKind';
import type { ProjectAssetType } from '../../document/projectRecord';
import { readImageSize } from '../media/pngSequence';
import { type GivenFile, ImportRefusal, newAssetId, type PreparedImport } from './importedFile';

const decodedEverywhere = new Set(['png', 'jpg', 'jpeg', 'webp']);

/** Any file that the package holds as it is. */
export async function preparePlainFile(
  { fileName, data }: GivenFile,
  kind?: ProjectAssetType,
): Promise<PreparedImport> {
  const type = kind ?? assetKindForFileName(fileName);
  const size = (type === 'image' || type === 'texture') && (await measurePicture(fileName, data));
  const metadata = { fileSize: data.byteLength, ...size };
  const originalPath = `assets/${fileName}`;
  return { asset: { id: newAssetId(), type, name: fileName, originalPath, data, metadata } };
}

/** Nothing for kinds of pictures that this machine can't decode: the engine may. */
async function measurePicture(fileName: string, data: Uint8Array) {
  const size = await readImageSize(new Blob([data as BlobPart])).catch(() => null);
  if (!size && decodedEverywhere.has(fileExtension(fileName))) {
    throw new ImportRefusal(
      `Could not import ${fileName}`,
      'The picture could not be decoded. The file may be damaged.',
    );
  }
  return size;
}
