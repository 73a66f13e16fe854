/*
 * Changes the light of the scene and the reflections of its models on behalf of the assistant.
 * Both tools gather the valid arguments into a patch, refuse an empty one, edit the manifest, and
 * then read the project again to report what is now stored. A reflection patch goes to the shared
 * settings, or to a single model when modelId is given.
 */
import {
  booleanOr,
  clampFinite,
  type JsonObject,
  nonEmptyStringOr,
  ownMember,
} from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { FilterManifest } from '../../../document/filterManifest';
import { listAssetEntries } from '../../../document/manifest/assetKeys';
import { type Lighting, toneMappings } from '../../../document/manifest/lighting';
import { joinPointer } from '../../../document/manifest/pointer';
import {
  hasReflection,
  type Reflection,
  readModelReflection,
  readReflection,
  setModelReflectionOverride,
  updateModelReflection,
  updateReflection,
} from '../../../document/manifest/reflection';
import { editManifest } from '../../../document/store/editManifest';
import { assetNameOf } from '../assetNames';
import { noProject, openProject } from '../openFilter';
import { reflectionSummary } from '../reflectionSummary';
import { changeSceneLighting, readSceneLighting } from '../sceneLighting';
import { idIn, vec3In } from '../toolArguments';
import { findModel, noModel } from './findModel';

export function setLighting(args: JsonObject): AiToolResult {
  if (!openProject()) return noProject;
  // An argument that can't be used becomes undefined and drops out of the patch. An unknown
  // toneMapping is therefore passed over when other fields are valid, and leads to the error below
  // when it stands alone.
  const patch: Partial<Lighting> = given({
    ambientIntensity: levelIn(args, 'ambientIntensity', 4),
    keyIntensity: levelIn(args, 'keyIntensity', 8),
    fillIntensity: levelIn(args, 'fillIntensity', 8),
    keyDirection: vec3In(args.keyDirection),
    fillDirection: vec3In(args.fillDirection),
    toneMapping: toneMappings.find((known) => known === args.toneMapping),
  });
  if (Object.keys(patch).length === 0) {
    return {
      error:
        'Pass at least one lighting field (ambientIntensity, keyIntensity, keyDirection, fillIntensity, fillDirection, toneMapping).',
    };
  }
  editManifest((manifest) => changeSceneLighting(manifest, patch));
  // The project is fetched anew because the answer must show the manifest after the edit.
  return { ok: true, lighting: readSceneLighting(openProject()!.manifest) };
}

export function setReflection(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const patch: Partial<Reflection> = given({
    iblEnabled: booleanOr(args.iblEnabled, undefined),
    matcapEnabled: booleanOr(args.matcapEnabled, undefined),
    liveReflectEnabled: booleanOr(args.liveReflectEnabled, undefined),
    iblIntensity: levelIn(args, 'iblIntensity', 8),
    matcapStrength: levelIn(args, 'matcapStrength', 8),
    envReflect: levelIn(args, 'envReflect', 1),
    environment: nonEmptyStringOr(args.environment, undefined),
  });
  if (Object.keys(patch).length === 0) {
    return {
      error:
        'Pass at least one reflection field (iblEnabled, iblIntensity, environment, matcapEnabled, matcapStrength, envReflect, liveReflectEnabled).',
    };
  }
  // The patch is checked before the model is looked up, so an empty patch gets its own error even
  // when the id is wrong too.
  const modelId = idIn(args.modelId);
  if (modelId) return reflectOnModel(modelId, patch);
  editManifest((manifest) => updateReflection(manifest, patch));
  const { manifest } = openProject()!;
  // A shared change doesn't reach models that have settings of their own, so the answer names them
  // and the assistant can follow up on each.
  const others = modelsWithOwnReflection(manifest);
  return {
    ok: true,
    scope: 'all models',
    reflection: reflectionSummary(readReflection(manifest)),
    ...(others.length > 0 && {
      note: `These models have reflection settings of their own and stay as they are: ${others.join(', ')}. Call set_reflection with their modelId to change them.`,
    }),
  };
}

function reflectOnModel(id: string, patch: Partial<Reflection>): AiToolResult {
  const project = openProject()!;
  const model = findModel(project, id);
  if (!model) return noModel(project, id);
  const key = assetNameOf(project.manifest, model);
  // A model can be among the project's assets while the manifest has no entry under its name.
  // Without this check the edit would aim at a pointer to nothing.
  if (ownMember(project.manifest.assets, key) === undefined) {
    return { error: `Model "${id}" is not in the manifest yet; cannot set its reflection.` };
  }
  const entry = joinPointer('/assets', key);
  // The model's override is switched on first and the patch is applied to that result. Both happen
  // in one edit, so no state with only the override is stored.
  editManifest((manifest) =>
    updateModelReflection(setModelReflectionOverride(manifest, entry, true), entry, patch),
  );
  const reflection = readModelReflection(openProject()!.manifest, entry);
  return { ok: true, modelId: key, reflection: reflectionSummary(reflection) };
}

/**
 * Keys of the 3D entries that carry reflection data themselves; entries of other types are left
 * out.
 */
const modelsWithOwnReflection = (manifest: FilterManifest) =>
  listAssetEntries(manifest)
    .filter(([, entry]) => entry.type === 'model3d' && hasReflection(entry))
    .map(([key]) => key);

/**
 * An absent argument gives undefined and so leaves the stored value alone, while a present one is
 * held between 0 and max: an ambientIntensity of 9 becomes 4.
 */
const levelIn = (args: JsonObject, name: string, max: number) =>
  Object.hasOwn(args, name) ? clampFinite(args[name], 0, max) : undefined;

/** Without the members that have no value. */
function given<Patch extends object>(patch: Patch): Partial<Patch> {
  // Only undefined is dropped. False and 0 stay, because switching something off or down to
  // nothing is a real change.
  return Object.fromEntries(
    Object.entries(patch).filter(([, value]) => value !== undefined),
  ) as Partial<Patch>;
}
