import type { RefObject } from 'react';
import { create } from 'zustand';
import { fileFailure } from '../../../base/fileFailure';
import { messageOf } from '../../../base/messageOf';
import { hostBridge } from '../../../bridge/hostBridge';
import { assetKindForFileName } from '../../../document/package/assetKind';
import { currentOpening } from '../../../document/session/openProject';
import { inspectGlbModel, type ModelInspection } from '../../../gltf/inspectGlbModel';
import { addToProject } from '../../../import/assets/addToProject';
import { newAssetId } from '../../../import/assets/importedFile';
import type { ModelImportOptions } from '../../../import/assets/modelImportRequests';
import { modelAsset } from '../../../import/assets/prepareModel';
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
  const opening = currentOpening();
  if (!opening) return;
  try {
    const file = await hostBridge()?.openFile(fileTypes);
    if (file && currentOpening() === opening) await take(file.fileName, file.data);
  } catch (error) {
    toast.error('The file was not imported', fileFailure(error));
  }
}

async function take(name: string, data: Uint8Array): Promise<void> {
  const type = assetKindForFileName(name);
  if (type === 'model') return requestModelImport(name, data);
  // Clips and the like are no files of a filter: they become what it can play.
  if (decoderFor(name)) return importIntoClassic([new File([data as BlobPart], name)]);
  const originalPath = `assets/${name}`;
  const metadata = { fileSize: data.byteLength };
  addToProject({ asset: { id: newAssetId(), type, name, originalPath, data, metadata } });
}

export interface PendingModel {
  readonly id: string;
  readonly fileName: string;
  readonly data: Uint8Array;
  readonly inspection: ModelInspection;
  readonly opening: string | null;
}

/** Models that wait for their author's choices. The first one is asked about. */
export const usePendingModels = create<{ readonly models: readonly PendingModel[] }>()(() => ({
  models: [],
}));

export function requestModelImport(fileName: string, data: Uint8Array): void {
  const pending: PendingModel = {
    id: newAssetId(),
    fileName,
    data,
    inspection: inspectGlbModel(data),
    opening: currentOpening(),
  };
  usePendingModels.setState(({ models }) => ({ models: [...models, pending] }));
}

export const dropPendingModel = (model: PendingModel) =>
  usePendingModels.setState(({ models }) => ({
    models: models.filter((other) => other !== model),
  }));

type Choices = Omit<ModelImportOptions, 'recenterOrigin'>;

export function confirmModelImport(model: PendingModel, choices: Choices): void {
  dropPendingModel(model);
  const { inspection, opening, fileName } = model;
  if (!opening || opening !== currentOpening()) return;
  try {
    const { asset, rig } = modelAsset(model, { ...choices, recenterOrigin: false }, inspection);
    const error = rig.error ?? inspection.springChainError;
    addToProject({ asset, report: () => reportRig(asset.name, error, rig.hasSkins) });
  } catch (error) {
    toast.error(`"${fileName}" was not imported`, messageOf(error));
  }
}

function reportRig(name: string, error: string | null, hasSkins: boolean): void {
  if (error) {
    toast.error(
      `Imported "${name}", but its rig could not be read`,
      `${error}\n\nPhysics, spring bones and blendshape binding will show as empty for this model, and the exported package will not declare them.`,
    );
  } else if (!hasSkins) {
    toast.info(
      `Imported "${name}"`,
      'This model declares no skinned joints, so physics and spring bones have nothing to drive.',
    );
  }
}

let folderPicker: RefObject<HTMLInputElement | null> | undefined;

export function keepFolderPicker(picker: RefObject<HTMLInputElement | null>): void {
  folderPicker = picker;
}

/** Asks for a folder of PNG frames. */
export const importPngSequence = () => folderPicker?.current?.click();
