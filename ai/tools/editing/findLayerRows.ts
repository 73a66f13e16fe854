import { ownMember } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { findAssetEntryKey } from '../../../document/manifest/projectFiles';
import { chainPasses } from '../../../document/parameters/indexParameterUses';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../../document/stack/layerStackRow';
import { passInputSources } from '../../../document/stack/passInputSources';
import { openProject } from '../openFilter';

/** The rows that an id means: the one that bears it, or all that draw the asset of that name. */
export function findLayerRows(id: string): readonly LayerStackRow[] {
  const project = openProject();
  if (!project || id === '') return [];
  const { manifest, assets } = project;
  const rows = currentLayerStack(manifest, assets);
  const row = rows.find(
    (each) => each.id === id || each.source.ref === id || each.id === `layer:${id}`,
  );
  if (row) return [row];
  const key = assetKeyFor(manifest, assets, id);
  if (key === undefined) return [];
  const drawing = new Set(
    chainPasses(manifest).flatMap((pass, index) =>
      passInputSources(pass).includes(key) ? [`/chain/passes/${index}`] : [],
    ),
  );
  return rows.filter(({ source }) => source.ref === key || drawing.has(source.path));
}

function assetKeyFor(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
  id: string,
): string | undefined {
  const asset = assets.find((each) => each.id === id || each.manifestKey === id);
  if (asset) return findAssetEntryKey(manifest.assets, asset, assets) ?? asset.manifestKey;
  return ownMember(manifest.assets, id) === undefined ? undefined : id;
}
