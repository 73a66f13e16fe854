import { isObject } from '../base/json';
import type { FilterManifest, ManifestPointer } from '../document/filterManifest';
import { listAssetEntries } from '../document/manifest/assetKeys';
import {
  type BackgroundSegmentationConfig,
  backdropRequirements,
} from '../document/manifest/backdrop';
import { getAtPointer, joinPointer, mergeAtPointer } from '../document/manifest/pointer';
import { findProjectFile } from '../document/manifest/projectFiles';
import type { ProjectRecord } from '../document/projectRecord';
import type { LayerStackRow } from '../document/stack/layerStackRow';

/** Whether the author can show and hide the row. */
export function isVisibilityToggleable(row: LayerStackRow, manifest: FilterManifest): boolean {
  const { kind, path, also = [] } = row.source;
  if (kind === 'synthetic' || path === '' || row.kind === 'audio') return false;
  if (row.id === 'block:game' || row.id === 'block:beauty') return false;
  return row.childCount === undefined ? isObject(getAtPointer(manifest, path)) : also.length > 0;
}

export type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/**
 * Shows or hides the row with all that belongs to it, such as a group's texts. The 3D view can hide a
 * model by itself: a row that is shown takes that back.
 */
export function setVisibility(
  row: LayerStackRow,
  { manifest, assets }: Contents,
  enabled: boolean,
): Contents {
  const places = visibilityPlaces(row);
  const files = listAssetEntries(manifest)
    .filter(([key]) => enabled && places.includes(joinPointer('/assets', key)))
    .map(([key]) => findProjectFile(manifest, assets, key));
  return {
    manifest: enable(row, manifest, enabled),
    assets: assets.map((asset) =>
      asset.visible === false && files.includes(asset) ? { ...asset, visible: true } : asset,
    ),
  };
}

function enable(row: LayerStackRow, manifest: FilterManifest, enabled: boolean): FilterManifest {
  const shown = visibilityPlaces(row).reduce(
    (edited, place) => mergeAtPointer(edited, place, { enabled }),
    manifest,
  );
  if (row.source.path !== '/metadata/backgroundSegmentation') return shown;
  const config = shown.metadata?.backgroundSegmentation as BackgroundSegmentationConfig;
  return mergeAtPointer(shown, '/metadata', backdropRequirements(config));
}

/** What is switched with the row. A container shows whatever its children do. */
export function visibilityPlaces({ source, childCount }: LayerStackRow): ManifestPointer[] {
  const { path, also = [] } = source;
  return childCount === undefined ? [path, ...also] : [...also];
}
