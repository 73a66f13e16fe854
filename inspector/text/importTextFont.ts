import { asList, asObject } from '../../base/json';
import type { TextLayer } from '../../document/filterManifest';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { currentOpening } from '../../document/session/openProject';
import { editManifest } from '../../document/store/editManifest';

/**
 * Gives the text a font that is brought in first. Layers may move or go meanwhile, and another
 * project may open.
 */
export async function importTextFont(
  layer: TextLayer,
  bringIn: () => Promise<string | null>,
): Promise<void> {
  const opening = currentOpening();
  const fontAsset = await bringIn();
  if (fontAsset === null || currentOpening() !== opening) return;
  editManifest((manifest) => {
    const layers = asList(manifest.layers);
    const same = layers.indexOf(layer);
    const index =
      same >= 0 || !layer.id
        ? same
        : layers.findIndex((other) => {
            const { id, type } = asObject(other);
            return id === layer.id && type === 'text';
          });
    return index < 0 ? manifest : mergeAtPointer(manifest, `/layers/${index}`, { fontAsset });
  });
}
