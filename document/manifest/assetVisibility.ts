import { asObject, type JsonObject, ownMember } from '../../base/json';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { joinPointer, mergeAtPointer } from './pointer';
import { findAssetEntryKey } from './projectFiles';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/** The filter may leave out what it declares, and the 3D view can hide a file by itself. */
export const isEntryShown = ({ enabled }: JsonObject, file: ProjectAsset | undefined): boolean =>
  enabled !== false && file?.visible !== false;

export function isAssetShown({ manifest, assets }: Contents, asset: ProjectAsset): boolean {
  const key = findAssetEntryKey(manifest.assets, asset, assets);
  return isEntryShown(asObject(ownMember(manifest.assets, key ?? '')), asset);
}

/** Shows or hides the file in the 3D view and, for a model, wherever the filter plays. */
export function withAssetShown(
  { manifest, assets }: Contents,
  asset: ProjectAsset,
  visible: boolean,
): Contents {
  const key = findAssetEntryKey(manifest.assets, asset, assets) ?? '';
  const isModel = ownMember(ownMember(manifest.assets, key), 'type') === 'model3d';
  return {
    assets: assets.map((other) => (other === asset ? { ...asset, visible } : other)),
    manifest: isModel
      ? mergeAtPointer(manifest, joinPointer('/assets', key), { enabled: visible })
      : manifest,
  };
}
