import { asObject, type JsonObject, ownMember } from '../../base/json';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { joinPointer, mergeAtPointer } from './pointer';
import { findAssetEntryKey } from './projectFiles';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/** The filter may leave out what it declares, and the 3D view can hide a file by itself. */
export const isEntryShown = ({ enabled }: JsonObject, file: ProjectAsset | undefined): boolean =>
  enabled !== false && file?.visible !== false;

export const isAssetShown = (contents: Contents, asset: ProjectAsset): boolean =>
  isEntryShown(entryOf(contents, asset), asset);

function entryOf({ manifest }: Contents, asset: ProjectAsset): JsonObject {
  const key = findAssetEntryKey(manifest.assets, asset);
  return asObject(ownMember(manifest.assets, key ?? ''));
}

/** Older files could hide a model in the 3D view alone: whatever plays is shown as they open. */
export function withPlayingModelsShown<T extends Contents>(contents: T): T {
  const isAstray = (asset: ProjectAsset) => {
    if (asset.visible !== false) return false;
    const { type, enabled } = entryOf(contents, asset);
    return type === 'model3d' && enabled !== false;
  };
  const { assets } = contents;
  if (!assets.some(isAstray)) return contents;
  return {
    ...contents,
    assets: assets.map((asset) => (isAstray(asset) ? { ...asset, visible: true } : asset)),
  };
}

/** Shows or hides the file in the 3D view and, for a model, wherever the filter plays. */
export function withAssetShown(
  { manifest, assets }: Contents,
  asset: ProjectAsset,
  visible: boolean,
): Contents {
  const key = findAssetEntryKey(manifest.assets, asset) ?? '';
  const isModel = ownMember(ownMember(manifest.assets, key), 'type') === 'model3d';
  return {
    assets: assets.map((other) => (other === asset ? { ...asset, visible } : other)),
    manifest: isModel
      ? mergeAtPointer(manifest, joinPointer('/assets', key), { enabled: visible })
      : manifest,
  };
}
