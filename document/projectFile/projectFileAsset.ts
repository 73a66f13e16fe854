/*
 * Turns project assets into the plain records that "project.json" lists, and turns such records
 * back into well-formed ones. On the way out, the place chosen by the storage plan is joined to
 * the asset's descriptive members, while bytes and frames stay out. On the way in the input is
 * unknown, so each member is checked or given a fallback, and only a record that isn't an object
 * makes the parser throw. The small helpers at the end share one convention: a value of the wrong
 * make becomes undefined.
 */
import { asObject, finiteOr, isObject, nonEmptyStringOr, vec3Or } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import { assetKindForFileName } from '../package/assetKind';
import { safePackagePath } from '../package/packagePath';
import type { AssetTransform, ProjectAsset, ProjectAssetType } from '../projectRecord';
import type { StoredAsset } from './storagePlan';

/** An asset as "project.json" lists it. */
export interface ProjectFileAsset extends Omit<ProjectAsset, 'data' | 'frames' | 'animationState'> {
  /** Where its bytes are; for a sequence, the folder of its frames. */
  readonly storagePath: string;
  /**
   * Set only for a sequence that holds frames; the paths stand in the order of the frames.
   */
  readonly framePaths?: readonly string[];
}

export function projectFileAsset({
  asset,
  storagePath,
  framePaths,
}: StoredAsset): ProjectFileAsset {
  // Members are picked by name, so a new member of an asset survives saving only when it is added
  // both here and in the parser below.
  return {
    id: asset.id,
    type: asset.type,
    name: asset.name,
    originalPath: asset.originalPath,
    storagePath,
    metadata: asset.metadata,
    visible: asset.visible,
    centerOffset: asset.centerOffset,
    transform: asset.transform,
    animationConfig: asset.animationConfig,
    physicsConfig: asset.physicsConfig,
    springBoneConfig: asset.springBoneConfig,
    rigBones: asset.rigBones,
    springChainsDetected: asset.springChainsDetected,
    ...(framePaths && {
      frameCount: asset.frameCount,
      fps: asset.fps,
      loop: asset.loop,
      framePaths,
    }),
    manifestKey: asset.manifestKey,
    // Only while it waits: a model saved before it was ever drawn is still to be centred.
    autoRecenter: asset.autoRecenter || undefined,
  };
}

/** A stored record with every member of the right make; `index` names one that lacks an id. */
export function parseProjectFileAsset(value: unknown, index: number): ProjectFileAsset {
  // People count from one and fallback ids from zero: at index 2 the message says "asset 3", while
  // a missing id becomes "asset_2".
  if (!isObject(value))
    throw new Error(`The project file is damaged: asset ${index + 1} is unreadable`);
  const storagePath = textOrNone(value.storagePath) ?? '';
  // Worked out before the record is built, because an unknown type is then guessed from this name.
  const name = safePackagePath(
    textOrNone(value.name) ?? nonEmptyStringOr(fileBaseName(storagePath), 'asset'),
  );
  const originalPath = textOrNone(value.originalPath);
  return {
    id: textOrNone(value.id) ?? `asset_${index}`,
    type: isAssetType(value.type) ? value.type : assetKindForFileName(name),
    name,
    originalPath: originalPath && safePackagePath(originalPath),
    storagePath,
    metadata: asObject(value.metadata),
    visible: typeof value.visible === 'boolean' ? value.visible : undefined,
    centerOffset: vec3Or(value.centerOffset, undefined),
    transform: parseTransform(value.transform),
    animationConfig: objectOrNone(value.animationConfig),
    physicsConfig: objectOrNone(value.physicsConfig),
    springBoneConfig: objectOrNone(value.springBoneConfig),
    rigBones: listOrNone(value.rigBones),
    springChainsDetected: listOrNone(value.springChainsDetected),
    frameCount: finiteOr(value.frameCount, undefined),
    fps: finiteOr(value.fps, undefined),
    loop: typeof value.loop === 'boolean' ? value.loop : undefined,
    framePaths: listOrNone(value.framePaths),
    manifestKey: textOrNone(value.manifestKey),
    autoRecenter: value.autoRecenter === true || undefined,
  };
}

/**
 * The union of types is gone at run time, so this table stands in for it. Its Record type makes
 * the compiler demand an entry for each new asset type.
 */
const assetTypes: Readonly<Record<ProjectAssetType, true>> = {
  model: true,
  texture: true,
  image: true,
  lut: true,
  audio: true,
  font: true,
  script: true,
  shader: true,
  environment: true,
  sequence: true,
};

/**
 * Object.hasOwn looks at the table's own keys only, so a stored type such as "constructor" is
 * refused, where the "in" operator would accept it.
 */
function isAssetType(value: unknown): value is ProjectAssetType {
  return typeof value === 'string' && Object.hasOwn(assetTypes, value);
}

/**
 * All three vectors must be readable, or the whole transform is dropped: a position and rotation
 * without a scale give undefined.
 */
function parseTransform(value: unknown): AssetTransform | undefined {
  const { position, rotation, scale } = asObject(value);
  const parsed = [position, rotation, scale].map((vector) => vec3Or(vector, undefined));
  // The stored object itself is handed on, not the three parsed vectors, so further members such
  // as faceAnchor come along.
  return parsed.includes(undefined) ? undefined : (value as AssetTransform);
}

/**
 * An empty string counts as absent here, which lets callers put their fallback after "??"; that
 * operator alone would keep the empty string.
 */
function textOrNone(value: unknown): string | undefined {
  return nonEmptyStringOr(value, undefined);
}

// Only the editors that wrote these records know what they hold.
function objectOrNone<T>(value: unknown): T | undefined {
  return isObject(value) ? (value as T) : undefined;
}

/**
 * An empty list stays a list and is not turned into undefined.
 */
function listOrNone<T>(value: unknown): readonly T[] | undefined {
  return Array.isArray(value) ? value : undefined;
}
