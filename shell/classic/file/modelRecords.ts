import type { FilterManifest } from '../../../document/filterManifest';
import {
  readModelAnimation,
  readModelPhysics,
  readModelTransform,
} from '../../../document/manifest/modelEntries';
import { readSpringBones } from '../../../document/manifest/springBones';
import type { AssetAnimationConfig, ProjectAsset } from '../../../document/projectRecord';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';

/**
 * Models keep the settings that this editor has not applied yet beside those of the filter. Another
 * editor may have changed the filter since, so it is right about every project that opens.
 */
export function followOpenings(): () => void {
  let opening: string | null = null;
  const look = () => {
    const { project, settleAssets } = useProjectStore.getState();
    if (openingOf(project) === opening) return;
    opening = openingOf(project);
    if (project?.assets.some(({ type }) => type === 'model')) {
      settleAssets(project.assets.map((asset) => asFilterHasIt(project.manifest, asset)));
    }
  };
  look();
  return useProjectStore.subscribe(look);
}

export function asFilterHasIt(manifest: FilterManifest, asset: ProjectAsset): ProjectAsset {
  if (asset.type !== 'model') return asset;
  const springs = readSpringBones(manifest, asset);
  return {
    ...asset,
    transform: readModelTransform(manifest, asset) ?? asset.transform,
    animationConfig:
      (readModelAnimation(manifest, asset) as AssetAnimationConfig | undefined) ??
      asset.animationConfig,
    physicsConfig: readModelPhysics(manifest, asset) ?? asset.physicsConfig,
    springBoneConfig: springs?.chains?.length ? springs : asset.springBoneConfig,
  };
}
