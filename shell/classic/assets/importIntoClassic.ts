/*
 * Imports a batch of files one after another under a single progress task. Each file is read, then
 * decoded, handed to a model handler or prepared as a plain file, and what comes out is added to
 * the project before the next file starts. A failing file is noted as a refusal and the rest go
 * on; the refusals are reported together at the end. If the project changes on the way, the batch
 * stops.
 */
import { messageOf } from '../../../base/messageOf';
import { isGame } from '../../../document/manifest/gameType';
import { assetKindForFileName } from '../../../document/package/assetKind';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentOpening } from '../../../document/session/openProject';
import { editManifest } from '../../../document/store/editManifest';
import { addToProject, withTrack } from '../../../import/assets/addToProject';
import { ImportRefusal, type PreparedImport } from '../../../import/assets/importedFile';
import { preparePlainFile } from '../../../import/assets/preparePlainFile';
import { type DroppedFile, decoderFor } from '../../../import/drop/decoders';
import { readDropped } from '../../../import/drop/readDropped';
import { type Refusal, reportRefusals } from '../../../import/drop/reportRefusals';
import { beginProgressTask } from '../../../ui/notices/taskProgress';
import { toast } from '../../../ui/notices/toast';

/** Takes a model in place of the drop zone. */
export type ModelHandler = (fileName: string, data: Uint8Array) => void | Promise<void>;

/** Brings in files that were dropped on the classic editor; each that comes in has its own notice. */
export async function importIntoClassic(
  files: readonly File[],
  onModelImport?: ModelHandler,
): Promise<void> {
  const opening = currentOpening();
  if (!opening || files.length === 0) return;
  const task = beginProgressTask(
    files.length === 1 ? 'Importing asset' : `Importing ${files.length} assets`,
  );
  const refusals: Refusal[] = [];
  try {
    for (const [index, file] of files.entries()) {
      try {
        // Maps the progress of one file onto the whole batch: the second of four files, half done,
        // gives (1 + 0.5) / 4 = 0.375.
        const show = (label: string, done: number) =>
          task.stage(label, (index + done) / files.length);
        const prepared = await prepareFile(file, show, onModelImport);
        // Leaves the whole batch, not just this file, yet still passes through the finally block,
        // so the progress task ends and earlier refusals are reported.
        if (currentOpening() !== opening) return;
        // Undefined means that a model handler has taken the file over, so there is nothing to add
        // here.
        if (prepared) add(prepared, file.name);
      } catch (error) {
        const title = error instanceof ImportRefusal ? error.title : `"${file.name}" was not added`;
        refusals.push({ name: file.name, title, why: messageOf(error) });
      }
    }
  } finally {
    task.done();
    reportRefusals(refusals);
  }
}

/**
 * The decoder is asked before the model handler, so a format that has to be converted doesn't
 * reach the handler in its raw form. The label is shown at 0 before the work starts, and a decoder
 * then reports its own share as `done / count`.
 */
async function prepareFile(
  file: File,
  show: (label: string, done: number) => Promise<void>,
  onModelImport?: ModelHandler,
): Promise<PreparedImport | undefined> {
  const dropped = await readDropped(file);
  const decoder = decoderFor(file.name);
  const label = decoder?.label(file.name) ?? `Importing ${file.name}`;
  await show(label, 0);
  if (decoder) return decoder.prepare(dropped, (done, count) => show(label, done / count));
  if (onModelImport && assetKindForFileName(file.name) === 'model') {
    await onModelImport(file.name, dropped.data);
    return undefined;
  }
  return preparePlain(dropped);
}

/**
 * Adds what the plain preparation isn't asked for: the type that the `File` states, and for a
 * script a path under `scripts/`, so `main.lua` becomes `scripts/main.lua` if that is the asset's
 * name.
 */
async function preparePlain(dropped: DroppedFile): Promise<PreparedImport> {
  const { asset, report } = await preparePlainFile(dropped);
  const metadata = { ...asset.metadata, mimeType: dropped.file.type };
  const isScript = asset.type === 'script';
  const originalPath = isScript ? `scripts/${asset.name}` : asset.originalPath;
  return { asset: { ...asset, metadata, originalPath }, report };
}

function add(prepared: PreparedImport, fileName: string): void {
  const { asset, manifest, key } = addToProject(prepared);
  // A game's script plays its sounds.
  if (asset.type === 'audio' && !isGame(manifest)) {
    // The track names the sound by the key that `addToProject` returned, not by file name, so this
    // edit has to come after the adding.
    editManifest((now) => withTrack(now, { asset: key }));
  }
  // An import with a report of its own gets no second notice from here.
  if (!prepared.report) reportDecoded(asset, fileName);
}

/**
 * Speaks up for sequences and converted models. Other assets pass through without a notice.
 */
function reportDecoded(asset: ProjectAsset, fileName: string): void {
  const { width, height, fileSize = 0, convertedFrom } = asset.metadata;
  if (asset.type === 'sequence') {
    toast.success(
      `Imported ${asset.frameCount} frames from ${fileName}`,
      `${width}×${height} @ ${asset.fps}fps`,
    );
  } else if (convertedFrom) {
    const bones = asset.rigBones ? `${asset.rigBones.length} bones` : 'no skinned joints';
    // Bytes to megabytes of 1024 × 1024: 1,572,864 bytes read as 1.50 MB.
    const megabytes = (fileSize / 1_048_576).toFixed(2);
    toast.success(`Converted ${fileName} to GLB`, `${megabytes} MB · ${bones}`);
  }
}
