import { asObject, ownMember } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { findAssetEntryKey } from '../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';

/** Whether it is to be seen, as the Layers panel and the 3D view have it. */
export function isAssetShown({ manifest, assets }: ProjectRecord, asset: ProjectAsset): boolean {
  const entry = asObject(ownMember(manifest.assets, assetNameOf(manifest, asset, assets)));
  return asset.visible !== false && entry.enabled !== false;
}

/**
 * What the tools call an asset: the key that scripts, passes and tracks know it by, where it has one.
 */
export function assetNameOf(
  manifest: FilterManifest,
  asset: ProjectAsset,
  assets?: readonly ProjectAsset[],
): string {
  return findAssetEntryKey(manifest.assets, asset, assets) ?? (asset.manifestKey || asset.id);
}
