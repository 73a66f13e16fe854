import type { FilterManifest } from '../document/filterManifest';
import { findAssetEntryKey } from '../document/manifest/projectFiles';
import type { ProjectAsset } from '../document/projectRecord';
import type { LayerStackRow } from '../document/views/layerStackRow';

/** The row of the wanted id, else the one that stands for the selected file. */
export function findInspectedRow(
  rows: readonly LayerStackRow[],
  wantedId: string | undefined,
  manifest: FilterManifest,
  selectedAsset: ProjectAsset | undefined,
): LayerStackRow | undefined {
  const wanted = rows.find(({ id }) => id === wantedId);
  if (wanted || !selectedAsset) return wanted;
  const key = findAssetEntryKey(manifest.assets, selectedAsset);
  return key === undefined
    ? undefined
    : rows.find(({ source }) => source.kind === 'asset' && source.ref === key);
}
