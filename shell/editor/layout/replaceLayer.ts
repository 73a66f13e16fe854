import type { FilterLayer } from '../../../document/filterManifest';
import { editManifest } from '../../../document/store/editManifest';

/** Commits what the change makes of the layer at this place; nothing when it gives none. */
export function replaceLayer(
  index: number,
  change: (layer: FilterLayer) => FilterLayer | undefined,
): void {
  editManifest((manifest) => {
    const { layers } = manifest;
    const layer = layers?.[index];
    const changed = layer && change(layer);
    return changed ? { ...manifest, layers: layers.with(index, changed) } : manifest;
  });
}
