/*
 * Reads and writes what a filter manifest says about a 3D model, such as its place, material,
 * animation and physics. A reference is first resolved to an entry of type 'model3d'; readers then
 * check the stored values, and most setters send a small patch through patchModel. In such a patch
 * undefined stands for an absent setting, so null is turned into undefined on the way. No state is
 * kept between calls: a caller has to carry on with the manifest that it gets back.
 */
import { asObject, finiteOr, isObject, type JsonObject, type Vec3, vec3Or } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import type { HeadOrigin, PhysicsConfig } from '../projectRecord';
import { isHandAnchored } from './anchors';
import { findEntry, patchEntry } from './assetEntries';
import { copyPhysics } from './physics';
import { merge, mergeAtPointer } from './pointer';
import type { AssetReference } from './projectFiles';

/** How a model's clip plays. Older manifests say `speed`, newer ones `playbackSpeed`. */
export interface ModelAnimation extends JsonObject {
  readonly trigger?: string;
  readonly type?: string;
  readonly clip?: string;
  readonly playbackSpeed?: number;
  readonly speed?: number;
  readonly loop?: boolean;
  readonly autoplay?: boolean;
}

export interface ModelTransform {
  readonly position: Vec3;
  readonly rotation: Vec3;
  readonly scale: Vec3;
}

/** The reference's entry, when it is a 3D model's. */
export function findModelEntry(
  manifest: FilterManifest,
  reference: AssetReference,
): { key: string; entry: JsonObject } | undefined {
  const { key, entry } = findEntry(manifest, reference) ?? {};
  return key !== undefined && isObject(entry) && entry.type === 'model3d'
    ? { key, entry }
    : undefined;
}

/** Always a new manifest; its entries are the old ones when the reference finds no model. */
function patchModel(
  manifest: FilterManifest,
  reference: AssetReference,
  patch: JsonObject,
): FilterManifest {
  // A reference may also lead to an entry of another type, such as a texture, which must not
  // receive model settings.
  return findModelEntry(manifest, reference)
    ? patchEntry(manifest, reference, patch)
    : { ...manifest, assets: { ...manifest.assets } };
}

export function writeModelTransform(
  manifest: FilterManifest,
  model: AssetReference,
  { position, rotation, scale }: ModelTransform,
): FilterManifest {
  return patchModel(manifest, model, { position, rotation, scale: compactScale(scale) });
}

/** Leaves a model alone that is pinned to a point of the face or to the hand. */
export function countFrom(
  manifest: FilterManifest,
  model: AssetReference,
  origin: HeadOrigin,
): FilterManifest {
  const entry = findModelEntry(manifest, model)?.entry;
  const isPinned = isObject(entry?.faceAnchor) || isHandAnchored(entry);
  // A missing faceAnchor counts as the nose, so asking for 'nose' on such a model returns the
  // manifest untouched.
  const present = entry?.faceAnchor === 'canonical' ? 'canonical' : 'nose';
  if (isPinned || present === origin) return manifest;
  return patchEntry(manifest, model, { faceAnchor: origin === 'nose' ? undefined : origin });
}

export function readModelTransform(
  manifest: FilterManifest,
  model: AssetReference,
): ModelTransform | undefined {
  const entry = findModelEntry(manifest, model)?.entry;
  return (
    entry && {
      position: vec3Or(entry.position, [0, 0, 0]),
      rotation: vec3Or(entry.rotation, [0, 0, 0]),
      scale: readEntryScale(entry),
    }
  );
}

/** Without the traces that multiplying leaves far behind the point. */
export const timesScale = (scale: Vec3, factor: number) =>
  scale.map((part) => Number((part * factor).toPrecision(12))) as unknown as Vec3;

/** One number while all three agree. */
export function compactScale(scale: Vec3): number | Vec3 {
  // Both other parts are measured against x, and x is what remains: [2, 2.00005, 2] becomes 2,
  // while [2, 2, 2.5] stays a list.
  const [x, y, z] = scale;
  return Math.abs(y - x) < 0.0001 && Math.abs(z - x) < 0.0001 ? x : scale;
}

export function writeEntryScale(
  manifest: FilterManifest,
  model: ManifestPointer,
  scale: number | Vec3,
): FilterManifest {
  const stored = typeof scale === 'number' ? scale : compactScale(scale);
  // Unlike the setters that take a reference, this one looks for no model; the caller's pointer
  // must already name the entry.
  return mergeAtPointer(manifest, model, { scale: stored });
}

export function readEntryScale(entry: unknown): Vec3 {
  const { scale } = asObject(entry);
  if (!Array.isArray(scale)) {
    const uniform = finiteOr(scale, 1);
    return [uniform, uniform, uniform];
  }
  // Missing parts follow the first: [2] reads as [2, 2, 2] and [2, 3] as [2, 3, 2].
  const first = finiteOr(scale[0], 1);
  return [first, finiteOr(scale[1], first), finiteOr(scale[2], first)];
}

export function setBlendshapesRequired(
  manifest: FilterManifest,
  blendshapesRequired: boolean,
): FilterManifest {
  // Other metadata stays, and the object is created where it is missing. The manifest is a new one
  // even when the flag already had this value.
  return mergeAtPointer(manifest, '/metadata', { blendshapesRequired });
}

export function setModelBlendshapes(
  manifest: FilterManifest,
  model: AssetReference,
  bindings: JsonObject,
): FilterManifest {
  return patchModel(manifest, model, { blendshapes: unlessEmpty(bindings) });
}

export function setModelEyeGaze(
  manifest: FilterManifest,
  model: AssetReference,
  eyeGaze: JsonObject | null,
): FilterManifest {
  return patchModel(manifest, model, { eyeGaze: eyeGaze ?? undefined });
}

export function setModelMaterial(
  manifest: FilterManifest,
  model: AssetReference,
  material: JsonObject | null,
): FilterManifest {
  return patchModel(manifest, model, { material: unlessEmpty(material) });
}

export function setModelFaceOcclusion(
  manifest: FilterManifest,
  model: AssetReference,
  faceOcclusion: boolean,
): FilterManifest {
  return patchModel(manifest, model, { faceOcclusion });
}

export function setModelAnimation(
  manifest: FilterManifest,
  model: AssetReference,
  config: ModelAnimation | null,
): FilterManifest {
  const { trigger, type, clip, playbackSpeed, speed, loop, autoplay } = config ?? {};
  // An explicit false for loop or autoplay is a setting too, hence the comparison with undefined;
  // an empty trigger, type or clip doesn't count.
  const saysSomething =
    trigger || type || clip || playbackSpeed || loop !== undefined || autoplay !== undefined;
  // playbackSpeed wins over speed: { clip: 'wave', playbackSpeed: 2, speed: 1 } is stored with
  // speed 2. With neither given, speed becomes 1.
  const animation = saysSomething
    ? merge(config, { speed: playbackSpeed || speed || 1 })
    : undefined;
  return patchModel(manifest, model, { animation });
}

export function readModelAnimation(
  manifest: FilterManifest,
  model: AssetReference,
): (ModelAnimation & { playbackSpeed: number; speed: number }) | undefined {
  const animation = findModelEntry(manifest, model)?.entry.animation;
  if (!isObject(animation)) return undefined;
  const { playbackSpeed, speed } = animation;
  // Each name falls back on the other before 1, so { speed: 0.5 } comes back with both at 0.5. The
  // spread has to come first, or stored values would replace the checked ones.
  return {
    ...animation,
    playbackSpeed: finiteOr(playbackSpeed, finiteOr(speed, 1)),
    speed: finiteOr(speed, finiteOr(playbackSpeed, 1)),
  };
}

export function setModelPhysics(
  manifest: FilterManifest,
  model: AssetReference,
  physics: PhysicsConfig | null,
): FilterManifest {
  // Copied here and again when read, so that changing a bone list in the caller's hands doesn't
  // reach the manifest.
  return patchModel(manifest, model, { physics: physics ? copyPhysics(physics) : undefined });
}

export function readModelPhysics(
  manifest: FilterManifest,
  model: AssetReference,
): PhysicsConfig | undefined {
  const physics = findModelEntry(manifest, model)?.entry.physics;
  return isObject(physics) ? copyPhysics(physics) : undefined;
}

export function setModelSpringBones(
  manifest: FilterManifest,
  model: AssetReference,
  springBones: JsonObject | null,
): FilterManifest {
  // Unlike physics, this object is handed on without a copy, so the caller mustn't change it
  // afterwards.
  return patchModel(manifest, model, { springBones: springBones ?? undefined });
}

/**
 * Null and an object without members both become undefined, so blendshapes or a material without
 * content count as absent.
 */
function unlessEmpty(object: JsonObject | null): JsonObject | undefined {
  return object && Object.keys(object).length > 0 ? object : undefined;
}
