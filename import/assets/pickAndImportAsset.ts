import { hostBridge } from '../../base/hostBridge';
import { messageOf } from '../../base/messageOf';
import type { FileFilter } from '../../bridge/hostRecords';
import { assetKindForFileName, fileExtension } from '../../document/package/assetKind';
import type { ProjectAssetType } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { markChecklistStep } from '../../shell/recents/firstFilterChecklist';
import { toast } from '../../ui/notices/toast';
import { addToProject } from './addToProject';
import { adaptCube, atlasFault } from './checkLut';
import type { GivenFile, ImportedAsset, PickedFile, PreparedImport } from './importedFile';
import { prepareModel } from './prepareModel';
import { preparePlainFile } from './preparePlainFile';

/**
 * Makes a file part of the open filter: one that the author picks, or the given one. Null when the
 * author cancels or the file is refused; a refusal has been reported by then.
 */
export async function pickAndImportAsset(
  filters: readonly FileFilter[],
  kind?: ProjectAssetType,
  multiple = false,
  given?: GivenFile,
): Promise<ImportedAsset | null> {
  const opening = currentOpening();
  const files = given ? [given] : await pickFiles(filters, multiple);
  const [file] = files;
  if (!opening || !file) return null;
  try {
    const prepared = await prepareImport(file, files, kind, given !== undefined);
    // The file was meant for the project that was open when the author asked for it.
    if (!prepared || currentOpening() !== opening) return null;
    const imported = addToProject(prepared);
    markChecklistStep('addedOwnAsset');
    return imported;
  } catch (error) {
    toast.error(`Could not import ${file.fileName}`, messageOf(error));
    return null;
  }
}

async function pickFiles(
  filters: readonly FileFilter[],
  multiple: boolean,
): Promise<readonly PickedFile[]> {
  const host = hostBridge();
  if (!host) {
    toast.error(
      'Studio needs the desktop app to pick a file',
      'The browser build cannot reach your disk.',
    );
    return [];
  }
  if (!currentOpening()) return [];
  try {
    if (multiple) return (await host.openFiles(filters)) ?? [];
    const file = await host.openFile(filters);
    return file ? [file] : [];
  } catch (error) {
    toast.error('The file could not be opened', messageOf(error));
    return [];
  }
}

async function prepareImport(
  picked: PickedFile,
  files: readonly PickedFile[],
  kind: ProjectAssetType | undefined,
  isGiven: boolean,
): Promise<PreparedImport | null> {
  let file = picked;
  const extension = fileExtension(file.fileName);
  const refuseLut = (reason: string) => {
    toast.error(`${file.fileName} is not a LUT Kelvra can use`, reason);
    return null;
  };
  if (extension === 'cube') {
    const adapted = adaptCube(file);
    if (typeof adapted === 'string') return refuseLut(adapted);
    file = adapted;
  }
  if (kind === 'lut' && extension === 'png') {
    const fault = await atlasFault(file.data);
    if (fault) return refuseLut(fault);
  }
  if (files.length > 1 || clipExtensions.has(extension)) {
    toast.error(`Could not import ${file.fileName}`, 'Clips and frame sets are not read yet.');
    return null;
  }
  if ((kind ?? assetKindForFileName(file.fileName)) === 'model') {
    return prepareModel(file, isGiven ? 'keep-all' : 'ask');
  }
  return preparePlainFile(file, kind);
}

const clipExtensions: ReadonlySet<string> = new Set(['gif', 'mp4', 'mov', 'webm', 'avi']);
