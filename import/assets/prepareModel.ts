/*
 * Opens a model, inspects it, rewrites it according to the options and wraps the result as a
 * project asset. One way in can ask the author what to keep, the other keeps everything and asks
 * nothing; both meet in the function that builds the asset. Messages are handed back as a report
 * to be run later, so that a cancelled or abandoned import announces nothing.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import { inspectGlbModel, type ModelInspection } from '../../gltf/inspectGlbModel';
import { listSkinJoints } from '../../gltf/skinJoints';
import { toast } from '../../ui/notices/toast';
import { type GivenFile, newAssetId, type PreparedImport } from './importedFile';
import {
  keepWholeModel,
  type ModelImportOptions,
  requestModelImportOptions,
} from './modelImportRequests';
import { type OpenedModel, openModel } from './openModel';
import { modelAssetName, rewriteModel } from './rewriteModel';

/** Asks what to keep, unless all is to be kept; null when the author cancels. */
export async function prepareModel(
  file: GivenFile,
  choice: 'ask' | 'keep-all',
): Promise<PreparedImport | null> {
  const model = await openModel(file);
  const { fileName, data } = model;
  const inspection = inspectGlbModel(data);
  const options =
    choice === 'ask' ? await requestModelImportOptions(fileName, data, inspection) : keepWholeModel;
  if (!options) return null;
  // Renamed after the question, which therefore shows the name the file was opened under.
  const name = modelAssetName(fileName);
  const { asset, hasSkins } = modelAsset({ ...model, fileName: name }, options, inspection);
  // The report from opening the model, if any, goes first. The notice about missing joints is
  // added for either choice.
  const report = () => {
    model.report?.();
    if (!hasSkins) reportNoSkins('Added', name);
  };
  return { asset, report };
}

/** A model that comes in unasked, whole and under its own name. */
export async function prepareWholeModel(file: GivenFile): Promise<PreparedImport> {
  const model = await openModel(file);
  const { asset } = modelAsset(model, keepWholeModel, inspectGlbModel(model.data));
  return { asset, report: model.report };
}

/** The project's file for a model, with what the panels need to know of its rig. */
export function modelAsset(
  { fileName: name, data, origin }: OpenedModel,
  options: ModelImportOptions,
  inspection: ModelInspection,
): { readonly asset: ProjectAsset; readonly hasSkins: boolean } {
  // Rewriting comes first, as the stored bytes, their size and the joints must all describe the
  // same data.
  const bytes = rewriteModel(data, options, (morphs) =>
    console.log(`[VRM] Baked ${morphs.length} morph names:`, morphs.join(', ')),
  );
  const { springChainsDetected } = inspection;
  // Joints are read from the rewritten bytes, whereas the counts below come from the inspection of
  // the model before rewriting.
  const { bones, hasSkins } = listSkinJoints(bytes, 'glb');
  // Empty lists of bones or chains are left out altogether, so readers must expect those fields to
  // be absent. In the metadata the origin is spread first, so the size and counts win over equal
  // keys in it. Dropped animations count as 0, whatever the inspection found.
  const asset: ProjectAsset = {
    id: newAssetId(),
    type: 'model',
    name,
    originalPath: `assets/${name}`,
    data: bytes,
    ...(bones.length > 0 && { rigBones: bones }),
    ...(springChainsDetected.length > 0 && { springChainsDetected }),
    metadata: {
      ...origin,
      fileSize: bytes.byteLength,
      animationCount: options.includeAnimation ? inspection.animationCount : 0,
      ...modelCounts(inspection),
    },
  };
  return { asset, hasSkins };
}

/**
 * Picks four fields by name, so that the rest of the inspection does not end up in the stored
 * metadata.
 */
function modelCounts(inspection: ModelInspection) {
  const { vertexCount, triangleCount, primitiveCount, materialCount } = inspection;
  return { vertexCount, triangleCount, primitiveCount, materialCount };
}

export const reportNoSkins = (done: 'Added' | 'Imported', name: string) =>
  toast.info(
    `${done} "${name}"`,
    'This model declares no skinned joints, so physics and spring bones have nothing to drive.',
  );
