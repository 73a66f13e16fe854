/*
 * Brings a 3D model into the open project, gives it a starting place and pins it to a point of the
 * face if one is asked for. The file is chosen and imported first; both take time, so the opening
 * is compared after each and the call stops if another project is open by then. Placement and pin
 * then join the undo step of the import.
 */
import type { JsonObject } from '../../../base/json';
import { messageOf } from '../../../base/messageOf';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { isAnchorPresetId } from '../../../document/manifest/faceAnchorPresets';
import { type ModelTransform, writeModelTransform } from '../../../document/manifest/modelEntries';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentOpening } from '../../../document/session/openProject';
import { editManifest } from '../../../document/store/editManifest';
import { continueUndoStep, useProjectStore } from '../../../document/store/projectStore';
import { addFaceModel } from '../../../import/add-layer/importedLayers';
import { withGlueDefaults } from '../../../scene/geometry/faceAnchor';
import { assetNameOf } from '../assetNames';
import { openProject, otherProject } from '../openFilter';
import { ensureProject } from '../projects/projectTools';
import { type ChosenModel, chooseModelFile } from './chooseModelFile';
import { setFaceAnchor } from './findModel';
import { sampleModels } from './sampleModels';

/** Facial hair, which has to stretch with the skin. */
const softSamples: readonly string[] = ['sample-beard', 'sample-mustache'];

export async function addModel(args: JsonObject): Promise<AiToolResult> {
  if (!(await ensureProject('Model Filter'))) {
    return { error: 'Could not create a project to host the model.' };
  }
  const opening = currentOpening();
  let chosen: ChosenModel;
  try {
    chosen = await chooseModelFile(args);
  } catch (error) {
    return { error: messageOf(error) };
  }
  if (currentOpening() !== opening) return otherProject;
  const rowId = await addFaceModel(chosen);
  const project = openProject();
  if (!project || currentOpening() !== opening) return otherProject;
  const { manifest, assets } = project;
  // The import gives a row id such as "asset:beard", and the part after the prefix leads to the
  // file. An empty result means that the import failed.
  const model = rowId && findProjectFile(manifest, assets, rowId.replace(/^asset:/, ''));
  if (!model) {
    return {
      error: `The model ${chosen.fileName} could not be imported. The user sees the reason on screen.`,
    };
  }

  // An unknown point counts as none: "nose" leaves the model unpinned, and attachedTo is null in
  // the answer.
  const point = isAnchorPresetId(args.attachTo) ? args.attachTo : undefined;
  // This has to come before the edits below, or a slow import would leave the placement as a
  // second step for undo.
  continueUndoStep();
  const placement = placementFor(chosen, point);
  if (placement) place(model, placement);
  if (point) pin(model, point, isGlued(args.glueToSkin, chosen));
  return {
    ok: true,
    modelId: assetNameOf(manifest, model),
    name: model.name,
    attachedTo: point ?? null,
    hint: point
      ? `Pinned to ${point}; position/rotation in set_model_transform are now offsets from that point.`
      : 'Use set_model_transform with this modelId to position it (attachTo pins it to a face point).',
  };
}

function placementFor(
  { source, isOwn, placement }: ChosenModel,
  point: string | undefined,
): ModelTransform | undefined {
  if (isOwn) return undefined;
  if (placement) {
    // A pinned model keeps only the scale. Its position and rotation count from the point, so the
    // values for an unpinned model would push it away from there.
    return point ? { ...placement, position: [0, 0, 0], rotation: [0, 0, 0] } : placement;
  }
  const sample = sampleModels.get(source);
  // A sample at scale 1 without a rotation, such as the beard, already stands right and needs no
  // edit.
  if (!sample || (sample.scale === 1 && !sample.rotation)) return undefined;
  const { scale, rotation = [0, 0, 0] } = sample;
  // The one scale goes to all three axes: 2.5 becomes 2.5, 2.5, 2.5. Unlike above, the sample's
  // rotation is kept when it is pinned.
  return { position: [0, 0, 0], rotation, scale: [scale, scale, scale] };
}

/** The asset and its entry both hold the place of a model. */
export function place(model: ProjectAsset, transform: ModelTransform): void {
  useProjectStore.getState().setAssetTransform(model.id, transform);
  editManifest((manifest) => writeModelTransform(manifest, model, transform));
}

function isGlued(glueToSkin: unknown, { source, isOwn }: ChosenModel): boolean {
  // A boolean from the caller wins for any model; any other value, the string "true" included,
  // falls back to the rule for soft samples.
  if (typeof glueToSkin === 'boolean') return glueToSkin;
  return !isOwn && softSamples.includes(source);
}

function pin(model: ProjectAsset, preset: string, glue: boolean): void {
  const anchor = glue ? withGlueDefaults({ preset, glue }) : { preset };
  // If setFaceAnchor gives nothing back, the manifest stays as it is.
  editManifest((manifest) => setFaceAnchor(manifest, model, anchor) ?? manifest);
}
