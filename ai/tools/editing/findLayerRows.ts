import { ownMember } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { type LayerBlockName, layerBlocks } from '../../../document/manifest/layerBlocks';
import { findAssetEntryKey } from '../../../document/manifest/projectFiles';
import { chainPasses } from '../../../document/parameters/indexParameterUses';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../../document/stack/layerStackRow';
import { passInputSources } from '../../../document/stack/passInputSources';
import { chainPassIds, openProject } from '../openFilter';

/** What `read_state` and `read_code` call the layers that have no id of their own. */
const namedLayers: ReadonlyMap<string, LayerBlockName> = new Map([
  ['background', 'backgroundSegmentation'],
  ['backgroundShader', 'backgroundSegmentation'],
  ['faceMask', 'faceMask'],
  ['faceMaskShader', 'faceMask'],
  ['hair', 'hair'],
  ['hairShader', 'hair'],
  ['beauty', 'beauty'],
]);

export function findNamedLayer(name: string): LayerStackRow | undefined {
  const block = namedLayers.get(name);
  return block && openRows().find(({ id }) => id === layerBlocks[block].row);
}

/** The layer that the pass is a part of, such as the backdrop. */
export function findPassHolder(passId: string): LayerStackRow | undefined {
  const path = `/chain/passes/${chainPassIds().indexOf(passId)}`;
  return openRows().find(({ source }) => source.also?.includes(path));
}

function openRows(): readonly LayerStackRow[] {
  const project = openProject();
  return project ? currentLayerStack(project.manifest, project.assets) : [];
}

/**
 * The rows that an id means: the one that bears it, all that draw the asset of that name, or the one
 * that the pass or the name stands for.
 */
export function findLayerRows(id: string): readonly LayerStackRow[] {
  const project = openProject();
  if (!project || id === '') return [];
  const { manifest, assets } = project;
  const rows = openRows();
  const row = rows.find(
    (each) => each.id === id || each.source.ref === id || each.id === `layer:${id}`,
  );
  if (row) return [row];
  const key = assetKeyFor(manifest, assets, id);
  if (key === undefined) {
    const holder = findPassHolder(id) ?? findNamedLayer(id);
    return holder ? [holder] : [];
  }
  const drawing = new Set(
    chainPasses(manifest).flatMap((pass, index) =>
      passInputSources(pass).includes(key) ? [`/chain/passes/${index}`] : [],
    ),
  );
  return rows.filter(
    ({ source }) => (source.kind === 'asset' && source.ref === key) || drawing.has(source.path),
  );
}

function assetKeyFor(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
  id: string,
): string | undefined {
  const asset = assets.find((each) => each.id === id || each.manifestKey === id);
  if (asset) return findAssetEntryKey(manifest.assets, asset);
  return ownMember(manifest.assets, id) === undefined ? undefined : id;
}
