import type { FilterManifest } from '../document/filterManifest';
import { findAssetEntryKey } from '../document/manifest/projectFiles';
import type { ProjectAsset } from '../document/projectRecord';
import { currentLayerStack } from '../document/stack/currentLayerStack';
import { buildLayerStack } from '../document/stack/layerStack';
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { useProjectStore } from '../document/store/projectStore';
import { isKeptBeauty, useBeautySelection } from '../face/beauty/beautySelection';
import { useShellUi } from '../workbench/shellUi';
import { useShownProject } from '../workbench/useShownProject';

/** The row whose settings are shown, which the layer list marks: the selected one, unless one is given. */
export function useInspectedRow(rowId?: string): LayerStackRow | undefined {
  const selectedId = useShellUi(({ selection }) => selection?.id);
  const isBeautyKept = useBeautySelection(({ isKept }) => isKept);
  const project = useShownProject();
  const selectedAssetId = useProjectStore((store) => store.selectedAssetId);
  if (!project) return undefined;
  const { manifest, assets } = project;
  const wantedId = rowId ?? selectedId;
  const selectedAsset = assets.find(({ id }) => id === selectedAssetId);
  return (
    findInspectedRow(currentLayerStack(manifest, assets), wantedId, manifest, selectedAsset) ??
    (isBeautyKept ? keptBeautyRow(wantedId) : undefined)
  );
}

/** The row of the wanted id, else the one that stands for the selected file. */
function findInspectedRow(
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
function keptBeautyRow(id: string | undefined): LayerStackRow | undefined {
  if (id === undefined || !isKeptBeauty(id)) return undefined;
  const rows = buildLayerStack({ metadata: { beauty: {} } } as FilterManifest, []);
  const beauty = rows.find((row) => row.id === 'meta:beauty');
  return beauty && { ...beauty, id };
}
