import type { FilterManifest } from '../document/filterManifest';
import { findAssetEntryKey } from '../document/manifest/projectFiles';
import type { ProjectAsset } from '../document/projectRecord';
import { buildLayerStack } from '../document/stack/layerStack';
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { isKeptBeauty } from '../face/beauty/beautySelection';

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

/** Stands for the Beauty layer while its settings are all at zero and the author is still at them. */
export function keptBeautyRow(id: string | undefined): LayerStackRow | undefined {
  if (id === undefined || !isKeptBeauty(id)) return undefined;
  const rows = buildLayerStack({ metadata: { beauty: {} } } as FilterManifest, []);
  const beauty = rows.find((row) => row.id === 'meta:beauty');
  return beauty && { ...beauty, id };
}
