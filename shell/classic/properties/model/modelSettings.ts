/*
 * Holds a model's settings in two stages: on the asset while they are being edited, and in the
 * manifest once applied. The getters look at the asset first, then at the manifest, then at a
 * default, so unapplied edits win. The setters touch only the asset, and the apply functions write
 * to the manifest, declaring the model there first if need be. Spring bones are the exception and
 * go to both at once.
 */
import type { JsonObject } from '../../../../base/json';
import type { FilterManifest } from '../../../../document/filterManifest';
import { addManifestAssetEntry, chooseAssetKey } from '../../../../document/manifest/assetEntries';
import {
  countFrom,
  findModelEntry,
  type ModelTransform,
  readModelAnimation,
  readModelTransform,
  setModelAnimation,
  setModelPhysics,
  setModelSpringBones,
  timesScale,
  writeModelTransform,
} from '../../../../document/manifest/modelEntries';
import { startScale } from '../../../../document/manifest/startScale';
import type {
  AssetAnimationConfig,
  AssetTransform,
  HeadOrigin,
  ProjectAsset,
  SpringBoneConfig,
} from '../../../../document/projectRecord';
import { editManifest, type ManifestEdit } from '../../../../document/store/editManifest';
import { useProjectStore } from '../../../../document/store/projectStore';
import { declareModel } from '../../../../import/assets/addToProject';
import type { AnimationSettings } from '../../../../scene/panels/playback/AnimationTriggerConfig';
import { keyNames } from '../../../../ui/keyNames';
import { toast } from '../../../../ui/notices/toast';

/**
 * Used when neither the asset nor the manifest places the model.
 */
const restingTransform: AssetTransform = {
  position: [0, 0, 0],
  rotation: [0, 0, 0],
  scale: [1, 1, 1],
};

/**
 * Both the fallback for display and the yardstick for writeAnimation, so changing a value here
 * also changes which settings get stored.
 */
const newAnimation: AnimationSettings = { playbackSpeed: 1, speed: 1, loop: true, autoplay: true };

/**
 * Without a project the lookups get an empty manifest and fall through to the defaults.
 */
const currentManifest = () => useProjectStore.getState().project?.manifest ?? {};

/** The model's place as its author has set it here, applied to the filter or not. */
export const transformOf = (asset: ProjectAsset, manifest = currentManifest()): AssetTransform =>
  asset.transform ?? readModelTransform(manifest, asset) ?? restingTransform;

/**
 * The asset receives a complete transform, not just the patch. Moving a model for the first time
 * therefore copies its rotation and scale from the manifest too, and from then on the asset's copy
 * is the one that counts.
 */
export function setTransform(asset: ProjectAsset, patch: Partial<AssetTransform>): void {
  useProjectStore.getState().setAssetTransform(asset.id, { ...transformOf(asset), ...patch });
}

/** The sizes of the usual places count from the one that the model starts with. */
export const takePlace = (
  asset: ProjectAsset,
  { position, rotation, scale }: ModelTransform,
  faceAnchor: HeadOrigin,
) =>
  setTransform(asset, {
    position,
    rotation,
    scale: timesScale(scale, startScale(asset)),
    faceAnchor,
  });

export const animationOf = (asset: ProjectAsset, manifest = currentManifest()): AnimationSettings =>
  (asset.animationConfig as AnimationSettings | undefined) ??
  readModelAnimation(manifest, asset) ??
  newAnimation;

export function setAnimation(asset: ProjectAsset, config: AnimationSettings): void {
  useProjectStore
    .getState()
    .setAssetAnimationConfig(asset.id, config as unknown as AssetAnimationConfig);
}

/** Spring bones go into the filter at once. */
export function applySpringBones(asset: ProjectAsset, config: SpringBoneConfig | null): void {
  useProjectStore.getState().setAssetSpringBoneConfig(asset.id, config);
  // A config without chains is stored on the asset but written as null to the manifest.
  editModel(asset, (manifest) =>
    setModelSpringBones(manifest, asset, config?.chains?.length ? (config as JsonObject) : null),
  );
}

/** Edits that a file without an entry in the filter can't take. */
export function editModel(asset: ProjectAsset, edit: ManifestEdit): void {
  // Returning the same manifest leaves it as it was when the model has no entry.
  editManifest((manifest) => (findModelEntry(manifest, asset) ? edit(manifest) : manifest));
}

/** A model that the project only carries along comes into the filter with its settings. */
function apply(
  what: string,
  asset: ProjectAsset,
  edit: (manifest: FilterManifest, model: ProjectAsset) => FilterManifest,
): void {
  editManifest((manifest) => {
    // The key has to be settled before the lookup and the edit, since both must refer to the same
    // entry, including one that is only now being added.
    const model = { ...asset, manifestKey: chooseAssetKey(manifest, asset) };
    const isDeclared = findModelEntry(manifest, model) !== undefined;
    // An undeclared model is added and declared first, then edited, all within one manifest edit.
    return edit(
      isDeclared ? manifest : declareModel(addManifestAssetEntry(manifest, model), model),
      model,
    );
  });
  toast.info(
    `${what} applied to the manifest`,
    keyNames('In memory only — Save (⌘S) writes it to disk.'),
  );
}

export function applyTransform(asset: ProjectAsset): void {
  // Taken before the anchor is cleared, because the manifest still needs it. The asset then drops
  // it, so applying again won't pin the model anew.
  const transform = transformOf(asset);
  if (transform.faceAnchor) setTransform(asset, { faceAnchor: undefined });
  apply('Transform', asset, (manifest, model) => writeTransform(manifest, model, transform));
}

/** The pin is the filter's from then on: another editor may take it off again. */
export const writeTransform = (
  manifest: FilterManifest,
  asset: ProjectAsset,
  transform: AssetTransform,
): FilterManifest =>
  writeModelTransform(
    transform.faceAnchor ? countFrom(manifest, asset, transform.faceAnchor) : manifest,
    asset,
    transform,
  );

export const applyAnimation = (asset: ProjectAsset) =>
  apply('Animation', asset, (manifest, model) =>
    writeAnimation(manifest, model, animationOf(asset)),
  );

export function writeAnimation(
  manifest: FilterManifest,
  asset: ProjectAsset,
  config: AnimationSettings,
): FilterManifest {
  // The speed always follows playbackSpeed, or is 1 without one, whatever speed the config
  // carried.
  const settings = { ...config, speed: config.playbackSpeed ?? 1 };
  // Without an entry, a model plays as a new one does.
  const saysSomething = Object.entries(settings).some(
    ([name, value]) => (value || undefined) !== (newAnimation[name] || undefined),
  );
  return setModelAnimation(manifest, asset, saysSomething ? settings : null);
}

/**
 * An asset without physics settings passes null on to the manifest.
 */
export const applyPhysics = (asset: ProjectAsset) =>
  apply('Physics', asset, (manifest, model) =>
    setModelPhysics(manifest, model, asset.physicsConfig ?? null),
  );
