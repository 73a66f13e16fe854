/*
 * Builds the whole layer stack anew on each call and counts its rows at depth 0, so nested rows
 * don't raise the number.
 */
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../filterManifest';
import { countTopLevelRows } from './countTopLevelRows';
import { buildLayerStack } from './layerStack';

/** "3 layers", or "Beauty · 3 layers" with a category. */
export function layerCountLabel(filter: {
  readonly manifest: FilterManifest;
  readonly categoryLabel?: string;
}): string {
  const count = countTopLevelRows(buildLayerStack(filter.manifest));
  const layers = pluralize(count, 'layer');
  // An empty category label counts as none, which avoids a leading separator.
  return filter.categoryLabel ? `${filter.categoryLabel} · ${layers}` : layers;
}
