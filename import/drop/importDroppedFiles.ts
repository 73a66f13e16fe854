/*
 * Imports files dropped on the editor one after another and reports the outcome in notices. Each
 * file is checked by extension, read, then decoded or prepared as it is, and added to the open
 * filter before the next one starts. An error at any of these steps becomes an entry in the
 * refused list. The filter open at the start is remembered, and the run ends without a report once
 * another has taken its place.
 */
import { messageOf } from '../../base/messageOf';
import { pluralize } from '../../base/pluralize';
import { fileExtension } from '../../document/package/assetKind';
import type { ProjectAsset } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { beginProgressTask } from '../../ui/notices/taskProgress';
import { toast } from '../../ui/notices/toast';
import { markChecklistStep } from '../../workbench/firstFilterChecklist';
import { addToProject } from '../assets/addToProject';
import { importableExtensions } from '../assets/fileFilters';
import type { PreparedImport } from '../assets/importedFile';
import { preparePlainFile } from '../assets/preparePlainFile';
import { decoderFor } from './decoders';
import { readDropped } from './readDropped';
import { reportRefusals } from './reportRefusals';

/**
 * Both lists keep the order of the drop. After an early end, files not yet handled are in neither.
 */
export interface DropResult {
  readonly added: readonly ProjectAsset[];
  readonly rejected: readonly { readonly name: string; readonly why: string }[];
}

/** Lower-cased text after the last dot; "" for a name without one. */
export const fileNameExtension = (fileName: string) =>
  fileName.includes('.') ? fileExtension(fileName) : '';

export const isImportableFile = (fileName: string) =>
  importableExtensions.has(fileNameExtension(fileName));

/** Brings in what was dropped on the editor, asking nothing; a refused file stops no other. */
export async function importDroppedFiles(files: readonly File[]): Promise<DropResult> {
  const added: ProjectAsset[] = [];
  const rejected: { name: string; why: string }[] = [];
  // Holds the same two arrays that the loop fills, so an early return hands out what was gathered
  // so far.
  const result = { added, rejected };
  const opening = currentOpening();
  if (!opening) {
    toast.error('No filter is open', 'Create or open one, then drop files into it.');
    return result;
  }
  // One at a time, so that a name chosen for one file takes account of those added before it.
  for (const file of files) {
    try {
      const prepared = await prepareDropped(file);
      // Another filter is none of these files' business.
      if (currentOpening() !== opening) return result;
      added.push(addToProject(prepared).asset);
      markChecklistStep('addedOwnAsset');
    } catch (error) {
      rejected.push({ name: file.name, why: messageOf(error) });
    }
  }
  reportDrop(result);
  return result;
}

async function prepareDropped(file: File): Promise<PreparedImport> {
  // Checked before reading, so an unsupported file costs no load into memory.
  if (!isImportableFile(file.name)) throw new Error(whyNotImportable(file.name));
  const dropped = await readDropped(file);
  const decoder = decoderFor(file.name);
  if (!decoder) return preparePlainFile(dropped);
  const task = beginProgressTask('Importing asset');
  try {
    const label = decoder.label(file.name);
    await task.stage(label, 0.15);
    // Decoding fills the bar from 0.15 to 0.95: at 24 of 48 frames it stands at 0.15 + 0.8 × 24 /
    // 48 = 0.55. The await keeps the task open until decoding ends; without it, the finally block
    // would close it at once.
    return await decoder.prepare(dropped, (done, count) =>
      task.stage(label, 0.15 + (0.8 * done) / count),
    );
  } finally {
    task.done();
  }
}

function whyNotImportable(fileName: string): string {
  const extension = fileNameExtension(fileName);
  return extension
    ? `Studio has no importer for .${extension} files.`
    : 'Studio cannot tell what that file is — it has no extension.';
}

/**
 * A mixed drop raises two notices, one for each list; an empty list raises none.
 */
function reportDrop({ added, rejected }: DropResult): void {
  if (added.length > 0) {
    toast.success(
      `Added ${pluralize(added.length, 'file')}`,
      added.map(({ name }) => name).join(', '),
    );
  }
  reportRefusals(rejected.map(({ name, why }) => ({ name, why, title: `${name} was not added` })));
}
