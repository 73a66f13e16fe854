import { assetKindForFileName } from '../../document/package/assetKind';
import type { ProjectAssetType } from '../../document/projectRecord';
import { readImageSize } from '../media/pngSequence';
import { type GivenFile, newAssetId, type PreparedImport } from './importedFile';

/** Any file that the package holds as it is. */
export async function preparePlainFile(
  { fileName, data }: GivenFile,
  kind?: ProjectAssetType,
): Promise<PreparedImport> {
  const type = kind ?? assetKindForFileName(fileName);
  const isPicture = type === 'image' || type === 'texture';
  const size = isPicture && (await readImageSize(new Blob([data as BlobPart])).catch(() => null));
  const metadata = { fileSize: data.byteLength, ...size };
  const originalPath = `assets/${fileName}`;
  return { asset: { id: newAssetId(), type, name: fileName, originalPath, data, metadata } };
}
