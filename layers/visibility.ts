import { isObject } from '../base/json';
import type { FilterManifest, ManifestPointer } from '../document/filterManifest';
import {
  type BackgroundSegmentationConfig,
  backdropRequirements,
} from '../document/manifest/backdrop';
import { getAtPointer, mergeAtPointer } from '../document/manifest/pointer';
import type { LayerStackRow } from '../document/views/layerStackRow';

/** Whether the author can show and hide the row. */
export function isVisibilityToggleable(row: LayerStackRow, manifest: FilterManifest): boolean {
  const { kind, path, also = [] } = row.source;
  if (kind === 'synthetic' || path === '' || row.kind === 'audio') return false;
  if (row.id === 'block:game' || row.id === 'block:beauty') return false;
  return row.childCount === undefined ? isObject(getAtPointer(manifest, path)) : also.length > 0;
}

/** Shows or hides the row with all that belongs to it, such as a group's texts. */
export function toggleVisibility(row: LayerStackRow, manifest: FilterManifest): FilterManifest {
  return setVisibility(row, manifest, !row.enabled);
}

export function setVisibility(
  row: LayerStackRow,
  manifest: FilterManifest,
  enabled: boolean,
): FilterManifest {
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
