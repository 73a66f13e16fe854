import { isSameJson } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import {
  findModelEntry,
  readModelAnimation,
  readModelPhysics,
  readModelTransform,
  setModelPhysics,
} from '../../../document/manifest/modelEntries';
import { readSpringBones } from '../../../document/manifest/springBones';
import type {
  AssetAnimationConfig,
  AssetTransform,
  EditableContents,
  ProjectAsset,
  ProjectRecord,
} from '../../../document/projectRecord';
import { openingOf } from '../../../document/session/openProject';
import { registerSessionPart, type SessionPart } from '../../../document/session/sessionParts';
import { continueEdit } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import type { AnimationSettings } from '../../../scene/panels/playback/AnimationTriggerConfig';
import { writeAnimation, writeTransform } from '../properties/model/modelSettings';

/**
 * Models keep the settings that this editor has not applied yet beside those of the filter. Another
 * editor may have changed the filter since, so it is right about every project that opens. Whatever is
 * typed from then on, saves and recovery copies write into the filter.
 */
export function keepModelRecords(): () => void {
  const endings = [followFilter(), registerSessionPart(typedSettings)];
  return () => {
    for (const end of endings) end();
  };
}

function followFilter(): () => void {
  let opening: string | null = null;
  let known: readonly ProjectAsset[] | undefined;
  const look = () => {
    const { project, settleAssets } = useProjectStore.getState();
    if (project?.assets === known) return;
    const isOpened = openingOf(project) !== opening;
    opening = openingOf(project);
    known = project?.assets;
    const isBehind = (asset: ProjectAsset) =>
      asset.type === 'model' && (isOpened || isNew(asset, project));
    if (!project?.assets.some(isBehind)) return;
    known = project.assets.map((asset) =>
      isBehind(asset) ? asFilterHasIt(project.manifest, asset) : asset,
    );
    settleAssets(known);
  };
  look();
  return useProjectStore.subscribe(look);
}

/** A file that was just imported may be one that the filter already has settings for. */
const isNew = (asset: ProjectAsset, project: ProjectRecord | null) =>
  !asset.transform && project !== null && findModelEntry(project.manifest, asset) !== undefined;

function asFilterHasIt(manifest: FilterManifest, asset: ProjectAsset): ProjectAsset {
  if (!findModelEntry(manifest, asset)) return asset;
  const springs = readSpringBones(manifest, asset);
  return {
    ...asset,
    transform: readModelTransform(manifest, asset),
    animationConfig: readModelAnimation(manifest, asset) as AssetAnimationConfig | undefined,
    physicsConfig: readModelPhysics(manifest, asset),
    springBoneConfig: springs?.chains?.length ? springs : undefined,
  };
}

const typedSettings: SessionPart = {
  // Typing leaves its time in the project.
  revision: () => null,
  addTo: (contents) => ({ ...contents, manifest: withTypedSettings(contents) }),
  isUnsaved() {
    const { project } = useProjectStore.getState();
    return project !== null && !isSameJson(withTypedSettings(project), project.manifest);
  },
  storeDraft() {
    const { project, settleAssets } = useProjectStore.getState();
    const { assets = [] } = project ?? {};
    // Whoever undoes after a save means what was typed.
    continueEdit((manifest) => withTypedSettings({ manifest, assets }));
    if (assets.some(hasTypedPin)) settleAssets(assets.map(withoutTypedPin));
  },
};

const hasTypedPin = ({ transform }: ProjectAsset) => transform?.faceAnchor !== undefined;

const withoutTypedPin = (asset: ProjectAsset): ProjectAsset =>
  asset.transform && hasTypedPin(asset)
    ? { ...asset, transform: { ...asset.transform, faceAnchor: undefined } }
    : asset;

const withTypedSettings = ({ manifest, assets }: EditableContents): FilterManifest =>
  assets.filter(({ type }) => type === 'model').reduce(withSettingsOf, manifest);

/** Leaves alone what nobody typed: the filter may say it in a way of its own. */
function withSettingsOf(manifest: FilterManifest, asset: ProjectAsset): FilterManifest {
  const { transform, animationConfig, physicsConfig } = asset;
  const stored = asFilterHasIt(manifest, asset);
  let edited = manifest;
  if (transform && !isSamePlace(transform, stored.transform)) {
    edited = writeTransform(edited, asset, transform);
  }
  if (animationConfig && !isSameJson(animationConfig, stored.animationConfig)) {
    edited = writeAnimation(edited, asset, animationConfig as unknown as AnimationSettings);
  }
  if (!isSameJson(physicsConfig, stored.physicsConfig)) {
    edited = setModelPhysics(edited, asset, physicsConfig ?? null);
  }
  return edited;
}

const isSamePlace = ({ faceAnchor, ...place }: AssetTransform, stored?: AssetTransform) =>
  !faceAnchor && isSameJson(place, stored);
