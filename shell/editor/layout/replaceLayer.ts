import type { FilterLayer } from '../../../document/filterManifest';
import { useProjectStore } from '../../../document/store/projectStore';

/** Commits what the change makes of the layer at this place; nothing when it gives none. */
export function replaceLayer(
  index: number,
  change: (layer: FilterLayer) => FilterLayer | undefined,
): void {
  const { project, updateManifest } = useProjectStore.getState();
  const layers = project?.manifest.layers;
  const layer = layers?.[index];
  const changed = layer && change(layer);
  if (changed) updateManifest({ ...project?.manifest, layers: layers.with(index, changed) });
}
