import { isObject } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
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
  const enabled = !row.enabled;
  const { path, also = [] } = row.source;
  // A container shows whatever its children do.
  const places = row.childCount === undefined ? [path, ...also] : also;
  const toggled = places.reduce(
    (edited, place) => mergeAtPointer(edited, place, { enabled }),
    manifest,
  );
  if (path !== '/metadata/backgroundSegmentation') return toggled;
  const config = toggled.metadata?.backgroundSegmentation as BackgroundSegmentationConfig;
  return mergeAtPointer(toggled, '/metadata', backdropRequirements(config));
}
