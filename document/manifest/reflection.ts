import {
  asObject,
  booleanOr,
  finiteOr,
  isObject,
  nonEmptyStringOr,
  ownMember,
} from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import {
  deleteAtPointer,
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from './pointer';

/** What models mirror: the environment, the live camera or a fixed sheen. */
export interface Reflection {
  readonly matcapStrength: number;
  readonly envReflect: number;
  readonly iblIntensity: number;
  readonly environment: string;
  readonly iblEnabled: boolean;
  readonly matcapEnabled: boolean;
  readonly liveReflectEnabled: boolean;
}

export interface SceneReflection extends Reflection {
  /** Package paths of an imported environment's two baked files. */
  readonly environmentDiffuseFile?: string;
  readonly environmentSpecularFile?: string;
}

export const reflectionDefaults: Reflection = {
  matcapStrength: 0,
  envReflect: 0,
  iblIntensity: 1,
  environment: 'studiohdr',
  iblEnabled: false,
  matcapEnabled: false,
  liveReflectEnabled: false,
};

export const reflectionEnvironments = [
  'studiohdr',
  'studio',
  'neutral',
  'daylight',
  'viewport',
] as const;

export function readReflection(manifest: FilterManifest): SceneReflection {
  const { reflection } = manifest;
  const { environmentDiffuseFile, environmentSpecularFile } = asObject(reflection);
  // A block that does not mention image-based lighting has it on; no block at all means off.
  const defaults = { ...reflectionDefaults, iblEnabled: isObject(reflection) };
  return {
    ...readValues(reflection, defaults),
    ...(nonEmptyStringOr(environmentDiffuseFile, false) && {
      environmentDiffuseFile: environmentDiffuseFile as string,
    }),
    ...(nonEmptyStringOr(environmentSpecularFile, false) && {
      environmentSpecularFile: environmentSpecularFile as string,
    }),
  };
}

/** The values in effect for one model: its own, else the scene's. */
export function readModelReflection(manifest: FilterManifest, model: ManifestPointer): Reflection {
  const own = getAtPointer(manifest, joinPointer(model, 'reflection'));
  return readValues(own, readReflection(manifest));
}

export function updateReflection(
  manifest: FilterManifest,
  patch: Partial<SceneReflection>,
): FilterManifest {
  const started = isObject(manifest.reflection) ? patch : { ...reflectionDefaults, ...patch };
  return mergeAtPointer(manifest, '/reflection', started);
}

/** Whether a manifest, or a model's entry, says anything about reflection. */
export function hasReflection(holder: object): boolean {
  return ownMember(holder, 'reflection') !== undefined;
}

export function updateModelReflection(
  manifest: FilterManifest,
  model: ManifestPointer,
  patch: Partial<Reflection>,
): FilterManifest {
  return mergeAtPointer(manifest, joinPointer(model, 'reflection'), patch);
}

/** A model's own reflection starts from the values in effect, so that switching it on shows nothing. */
export function setModelReflectionOverride(
  manifest: FilterManifest,
  model: ManifestPointer,
  isOn: boolean,
): FilterManifest {
  const pointer = joinPointer(model, 'reflection');
  return isOn
    ? setAtPointer(manifest, pointer, readModelReflection(manifest, model))
    : deleteAtPointer(manifest, pointer);
}

function readValues(stored: unknown, defaults: Reflection): Reflection {
  const values = asObject(stored);
  return {
    matcapStrength: finiteOr(values.matcapStrength, defaults.matcapStrength),
    envReflect: finiteOr(values.envReflect, defaults.envReflect),
    iblIntensity: finiteOr(values.iblIntensity, defaults.iblIntensity),
    environment: nonEmptyStringOr(values.environment, defaults.environment),
    iblEnabled: booleanOr(values.iblEnabled, defaults.iblEnabled),
    matcapEnabled: booleanOr(values.matcapEnabled, defaults.matcapEnabled),
    liveReflectEnabled: booleanOr(values.liveReflectEnabled, defaults.liveReflectEnabled),
  };
}
