/*
 * Takes a file from a dialog or from the caller through three steps: choosing it, preparing an
 * asset from it, and adding that asset to the project. Preparation branches on the number of
 * files, the extension and the wanted kind, and ends in one shape whatever the source. Every step
 * may throw; the exported function turns that into a single toast and a null, so callers handle no
 * errors. The opening noted at the start ties the whole run to one project, as dialogs and
 * decoding can outlast it.
 */
import { fileFailure } from '../../base/fileFailure';
import { messageOf } from '../../base/messageOf';
import { hostBridge } from '../../bridge/hostBridge';
import type { FileFilter } from '../../bridge/hostRecords';
import { isBuiltIntoMask } from '../../document/manifest/faceMask';
import { assetKindForFileName, fileExtension } from '../../document/package/assetKind';
import type { ProjectAssetType } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { beginProgressTask } from '../../ui/notices/taskProgress';
import { toast } from '../../ui/notices/toast';
import { markChecklistStep } from '../../workbench/firstFilterChecklist';
import { addToProject } from './addToProject';
import { checkAtlas } from './checkLut';
import { convertFbx } from './convertFbx';
import {
  type GivenFile,
  type ImportedAsset,
  ImportRefusal,
  type PickedFile,
  type PreparedImport,
} from './importedFile';
import { isClipExtension, prepareClip } from './prepareClip';
import { prepareFrameSet } from './prepareFrameSet';
import { prepareModel } from './prepareModel';
import { preparePlainFile } from './preparePlainFile';
import { findEarlierVersion, type SameName } from './sameName';

/**
 * Makes a file part of the open filter: one that the author picks, or the given one. Null when the
 * author cancels or the file is refused; a refusal has been reported by then.
 */
export async function pickAndImportAsset(
  filters: readonly FileFilter[],
  kind?: ProjectAssetType,
  multiple = false,
  given?: GivenFile,
  sameName: SameName = 'keep-both',
): Promise<ImportedAsset | null> {
  // Noted before the first wait, so that it can be compared once preparation is over. Taken any
  // later, it could already belong to another project.
  const opening = currentOpening();
  const files = given ? [given] : await pickFiles(filters, multiple);
  const [file] = files;
  if (!opening || !file) return null;
  try {
    if (!given) checkOffered(files, filters);
    // A kind given by the caller wins. Otherwise a replacement takes on the type of the file it
    // replaces: a PNG that stands in for a table is prepared as 'lut' and so has to pass the atlas
    // check.
    const wanted = kind ?? (sameName === 'replace' ? kindOfEarlier(file) : undefined);
    // With 'keep-all', a given model raises no question about what to keep. A given video still
    // asks for its options, as clips don't get this setting.
    const prepared = await prepareImport(file, files, wanted, given ? 'keep-all' : 'ask');
    // The file was meant for the project that was open when the author asked for it.
    if (!prepared || currentOpening() !== opening) return null;
    // Nothing waits between the comparison above and this call, so the project can't change in
    // between.
    const imported = addToProject(prepared, sameName);
    if (imported.hasReplaced) reportReplaced(imported);
    // A given file may have come with the program, as that of a starting point.
    if (!given) markChecklistStep('addedOwnAsset');
    return imported;
  } catch (error) {
    // A refusal brings a title of its own. Other errors get one with the name of the first file,
    // even when several were picked.
    const title =
      error instanceof ImportRefusal ? error.title : `Could not import ${file.fileName}`;
    toast.error(title, messageOf(error));
    return null;
  }
}

function reportReplaced({ asset, resizedBy = 1 }: ImportedAsset): void {
  const { project } = useProjectStore.getState();
  const outcome =
    project && isBuiltIntoMask(project, asset)
      ? 'The face mask still shows the earlier version. Select it, use Edit mask and choose “Rebuild it”.'
      : 'Whatever used the earlier version has this one now.';
  // A factor of 100 reads "multiplied by 100", one of 0.01 "divided by 100". For 1 the text goes
  // unused, since the unit sentence is then empty.
  const change = resizedBy > 1 ? `multiplied by ${resizedBy}` : `divided by ${1 / resizedBy}`;
  const unit =
    resizedBy === 1
      ? ''
      : ` It is made in another unit, so its size was ${change} to look the same.`;
  toast.success(`Replaced ${asset.name}`, outcome + unit);
}

/** A picture may be in use as a colour table, and its new version must be one, too. */
function kindOfEarlier({ fileName }: PickedFile): ProjectAssetType | undefined {
  return findEarlierVersion(fileName, useProjectStore.getState().project?.assets ?? [])?.type;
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
  // Without an open project the import would end in null anyway, so no dialog is shown.
  if (!currentOpening()) return [];
  try {
    // A cancelled dialog becomes an empty list, which the caller takes as a quiet end, without a
    // toast.
    if (multiple) return (await host.openFiles(filters)) ?? [];
    const file = await host.openFile(filters);
    return file ? [file] : [];
  } catch (error) {
    toast.error('The file could not be opened', fileFailure(error));
    return [];
  }
}

/** Systems let their users pick other files than the dialog offers. */
function checkOffered(files: readonly PickedFile[], filters: readonly FileFilter[]): void {
  const offered = new Set(filters.flatMap(({ extensions }) => extensions));
  // No extensions at all, or a '*' among them, means that any file will do.
  if (offered.size === 0 || offered.has('*')) return;
  // It is converted wherever a model is wanted.
  if (offered.has('glb')) offered.add('fbx');
  // One file outside the offer refuses the whole pick. The message lists the set as extended
  // above, so a filter for glb alone names "glb, fbx".
  const other = files.find(({ fileName }) => !offered.has(fileExtension(fileName)));
  if (!other) return;
  const kinds = [...offered].join(', ');
  throw new ImportRefusal(`${other.fileName} can’t be used here`, `Choose one of these: ${kinds}.`);
}

async function prepareImport(
  file: PickedFile,
  files: readonly PickedFile[],
  kind: ProjectAssetType | undefined,
  models: 'ask' | 'keep-all',
): Promise<PreparedImport | null> {
  const extension = fileExtension(file.fileName);
  if (kind === 'lut' && extension === 'png') await checkAtlas(file);
  // The count goes before the extension: several files are treated as frames, and a video among
  // them is refused there rather than imported on its own.
  if (files.length > 1) return prepareFrameSet(files);
  if (isClipExtension(extension)) return prepareClip(file);
  // The progress of the conversion has ended by the time the model's question can appear.
  if (extension === 'fbx') return prepareModel(await convertUnderProgress(file), models);
  if ((kind ?? assetKindForFileName(file.fileName)) === 'model') return prepareModel(file, models);
  return preparePlainFile(file, kind);
}

async function convertUnderProgress(file: PickedFile): Promise<GivenFile> {
  const task = beginProgressTask('Importing asset');
  try {
    await task.stage(`Converting ${file.fileName} to GLB`, 0.15);
    // The await keeps the progress up until the conversion settles; a bare return of the promise
    // would run the finally block at once.
    return await convertFbx(file);
  } finally {
    task.done();
  }
}
