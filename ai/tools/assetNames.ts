import type { FilterManifest } from '../../document/filterManifest';
import { findAssetEntryKey } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';

/**
 * What the tools call an asset: the key that scripts, passes and tracks know it by, where it has one.
 */
export function assetNameOf(manifest: FilterManifest, asset: ProjectAsset): string {
  return findAssetEntryKey(manifest.assets, asset) ?? asset.id;
}
