import type { AssetMetadata, ProjectAsset } from '../../document/projectRecord';
import { inspectGlbModel, type ModelInspection } from '../../gltf/inspectGlbModel';
import { isGlbCutShort } from '../../gltf/readGltf';
import { listSkinJoints, type SkinJoints } from '../../gltf/skinJoints';
import { toast } from '../../ui/notices/toast';
import { type GivenFile, ImportRefusal, newAssetId, type PreparedImport } from './importedFile';
import {
  keepWholeModel,
  type ModelImportOptions,
  requestModelImportOptions,
} from './modelImportRequests';
import { modelAssetName, rewriteModel } from './rewriteModel';

/** Null when the author cancels; a model whose rig can't be read comes in without one. */
export async function prepareModel(
  { fileName, data }: GivenFile,
  choice: 'ask' | 'keep-all',
  origin?: AssetMetadata,
): Promise<PreparedImport | null> {
  if (isGlbCutShort(data)) {
    throw new ImportRefusal(`Could not import ${fileName}`, 'The file ends before the model does.');
  }
  const inspection = inspectGlbModel(data);
  const options =
    choice === 'ask' ? await requestModelImportOptions(fileName, data, inspection) : keepWholeModel;
  if (!options) return null;
  const { asset, rig } = modelAsset({ fileName, data }, options, inspection, origin);
  const error = rig.error ?? inspection.springChainError;
  return { asset, report: () => reportRig(asset.name, error, rig.hasSkins) };
}

/** The project's file for a model, with what the panels need to know of its rig. */
export function modelAsset(
  { fileName, data }: GivenFile,
  options: ModelImportOptions,
  inspection: ModelInspection,
  origin?: AssetMetadata,
): { readonly asset: ProjectAsset; readonly rig: SkinJoints } {
  const bytes = rewriteModel(data, options, (morphs) =>
    console.log(`[VRM] Baked ${morphs.length} morph names:`, morphs.join(', ')),
  );
  const name = modelAssetName(fileName);
  const { springChainsDetected } = inspection;
  const rig = listSkinJoints(bytes, 'glb');
  return {
    asset: {
      id: newAssetId(),
      type: 'model',
      name,
      originalPath: `assets/${name}`,
      data: bytes,
      ...(rig.bones.length > 0 && { rigBones: rig.bones }),
      ...(springChainsDetected.length > 0 && { springChainsDetected }),
      metadata: {
        ...origin,
        fileSize: bytes.byteLength,
        animationCount: options.includeAnimation ? inspection.animationCount : 0,
        ...modelCounts(inspection),
      },
    },
    rig,
  };
}

function modelCounts(inspection: ModelInspection) {
  const { vertexCount, triangleCount, primitiveCount, materialCount } = inspection;
  return { vertexCount, triangleCount, primitiveCount, materialCount };
}

function reportRig(name: string, error: string | null, hasSkins: boolean): void {
  if (error) {
    toast.error(
      `Added "${name}", but its rig could not be read`,
      `${error}\n\nPhysics, spring bones and shape binding will show as empty for this model, and the exported package will not declare them.`,
    );
  } else if (!hasSkins) {
    toast.info(
      `Added "${name}"`,
      'This model declares no skinned joints, so physics and spring bones have nothing to drive.',
    );
  }
}
