/*
 * Takes a file from the host's picker to the project, by a route that depends on its kind. Plain
 * files are prepared and added at once, decodable ones go through the drop import, and models wait
 * in a small store until a dialog confirms or drops them. Since each route has pauses, the opening
 * of the project is noted at the start and compared again before anything is added, so a file
 * can't land in a project that was opened meanwhile. PNG sequences start from a folder input that
 * is mounted elsewhere and registered here.
 */
import type { RefObject } from 'react';
import { create } from 'zustand';
import { fileFailure } from '../../../base/fileFailure';
import { messageOf } from '../../../base/messageOf';
import { hostBridge } from '../../../bridge/hostBridge';
import { assetKindForFileName } from '../../../document/package/assetKind';
import { currentOpening } from '../../../document/session/openProject';
import { inspectGlbModel, type ModelInspection } from '../../../gltf/inspectGlbModel';
import { addToProject } from '../../../import/assets/addToProject';
import { ImportRefusal, newAssetId } from '../../../import/assets/importedFile';
import type { ModelImportOptions } from '../../../import/assets/modelImportRequests';
import { type OpenedModel, openModel } from '../../../import/assets/openModel';
import { modelAsset, reportNoSkins } from '../../../import/assets/prepareModel';
import { preparePlainFile } from '../../../import/assets/preparePlainFile';
import { modelAssetName } from '../../../import/assets/rewriteModel';
import { decoderFor } from '../../../import/drop/decoders';
import { toast } from '../../../ui/notices/toast';
import { importIntoClassic } from './importIntoClassic';

const fileTypes = [
  { name: '3D Models', extensions: ['glb', 'gltf', 'vrm'] },
  { name: 'Images', extensions: ['png', 'jpg', 'jpeg', 'webp'] },
  { name: 'All Files', extensions: ['*'] },
];

/** Brings in one file that the author picks. */
export async function importAsset(): Promise<void> {
  // Noted before the picker opens, because the author can take any time to choose.
  const opening = currentOpening();
  if (!opening) return;
  try {
    const file = await hostBridge()?.openFile(fileTypes);
    // The await matters: without it a failure inside `take` would miss the catch below and no
    // notice would appear.
    if (file && currentOpening() === opening) await take(file.fileName, file.data);
  } catch (error) {
    // A refusal brings its own title; other errors get the general one.
    const title = error instanceof ImportRefusal ? error.title : 'The file was not imported';
    toast.error(title, fileFailure(error));
  }
}

/**
 * Models are sorted out first, so a name that counts as a model gets its dialog even if a decoder
 * would take it as well.
 */
async function take(name: string, data: Uint8Array): Promise<void> {
  if (assetKindForFileName(name) === 'model') return requestModelImport(name, data);
  // Clips and the like are no files of a filter: they become what it can play.
  if (decoderFor(name)) return importIntoClassic([new File([data as BlobPart], name)]);
  const opening = currentOpening();
  const prepared = await preparePlainFile({ fileName: name, data });
  if (currentOpening() === opening) addToProject(prepared);
}

/**
 * `opening` ties the model to the project it was meant for. It stays with the model in the queue,
 * where models of another opening can wait unasked.
 */
export interface PendingModel extends OpenedModel {
  readonly id: string;
  readonly inspection: ModelInspection;
  readonly opening: string | null;
}

/** Models that wait for their author's choices. The first one is asked about. */
export const usePendingModels = create<{ readonly models: readonly PendingModel[] }>()(() => ({
  models: [],
}));

/** Throws when the model can't be used. */
export async function requestModelImport(fileName: string, data: Uint8Array): Promise<void> {
  // Read before the model is opened, so a switch of projects during that wait doesn't hand the
  // model to the new one.
  const opening = currentOpening();
  const model = await openModel({ fileName, data });
  const pending = {
    ...model,
    id: newAssetId(),
    inspection: inspectGlbModel(model.data),
    opening,
  };
  // Appending to the current list keeps models that were queued while this one was being opened,
  // and keeps the order in which they became ready.
  usePendingModels.setState(({ models }) => ({ models: [...models, pending] }));
}

/**
 * Compares objects, not ids, so it has to be given the very object from the store; a copy would
 * remove nothing.
 */
export const dropPendingModel = (model: PendingModel) =>
  usePendingModels.setState(({ models }) => ({
    models: models.filter((other) => other !== model),
  }));

type Choices = Omit<ModelImportOptions, 'recenterOrigin'>;

/**
 * The model leaves the queue before anything can fail. An error then ends in a notice, and the
 * dialog can move on to the next model instead of asking about this one again.
 */
export function confirmModelImport(model: PendingModel, choices: Choices): void {
  dropPendingModel(model);
  const { inspection, opening, fileName } = model;
  if (!opening || opening !== currentOpening()) return;
  try {
    const name = modelAssetName(fileName);
    const options = { ...choices, recenterOrigin: false };
    const { asset, hasSkins } = modelAsset({ ...model, fileName: name }, options, inspection);
    // Wraps the report that came with the opened model, so its message still goes out, followed by
    // the note about missing skins.
    const report = () => {
      model.report?.();
      if (!hasSkins) reportNoSkins('Imported', name);
    };
    addToProject({ asset, report });
  } catch (error) {
    toast.error(`"${fileName}" was not imported`, messageOf(error));
  }
}

/**
 * The ref is kept, not the element, so a click finds whatever input is mounted at that time.
 * Before registration, or after unmounting, the click does nothing.
 */
let folderPicker: RefObject<HTMLInputElement | null> | undefined;

export function keepFolderPicker(picker: RefObject<HTMLInputElement | null>): void {
  folderPicker = picker;
}

/** Asks for a folder of PNG frames. */
export const importPngSequence = () => folderPicker?.current?.click();
