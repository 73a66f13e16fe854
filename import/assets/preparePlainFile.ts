/*
 * Checks a single file by its type and stores it with its bytes barely changed: pictures pass
 * through the upright step, other data loses foreign tags. Models are passed on to their own
 * preparation.
 */
import { assetKindForFileName, fileExtension } from '../../document/package/assetKind';
import type { ProjectAssetType } from '../../document/projectRecord';
import { withoutForeignTags } from '../media/soundData';
import { uprightJpeg } from '../media/uprightJpeg';
import { adaptCube } from './checkLut';
import { checkPlainFile } from './checkPlainFile';
import { type GivenFile, newAssetId, type PreparedImport } from './importedFile';
import { prepareWholeModel } from './prepareModel';

/** Any file that the package holds as it is; a model, too, comes in unasked. */
export async function preparePlainFile(
  given: GivenFile,
  kind?: ProjectAssetType,
): Promise<PreparedImport> {
  const type = kind ?? assetKindForFileName(given.fileName);
  if (type === 'model') return prepareWholeModel(given);
  // Name and bytes are read from the adapted file from here on, not from the given one.
  const file = fileExtension(given.fileName) === 'cube' ? adaptCube(given) : given;
  const size = await checkPlainFile(file, type);
  const { fileName: name } = file;
  // A size from the check marks a picture and so decides which clean-up runs.
  const data = size ? await uprightJpeg(file.data) : withoutForeignTags(file.data);
  // Measured after the clean-up, so that it matches the stored bytes.
  const metadata = { fileSize: data.byteLength, ...size };
  return {
    asset: { id: newAssetId(), type, name, originalPath: `assets/${name}`, data, metadata },
  };
}
