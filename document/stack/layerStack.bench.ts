/*
 * Times building the layer stack of a 1,000-layer manifest beside parsing that manifest from JSON,
 * a yardstick that runs on the same machine.
 */
import { measure } from '../../scripts/benchHarness';
import type { FilterManifest } from '../filterManifest';
import { buildLayerStack } from './layerStack';

/**
 * Shared by both sides, so that their times cover equally many runs.
 */
const repeats = 200;

/** Half texts in one group, half pictures over the frame. */
const layers = Array.from({ length: 1000 }, (_, index) =>
  index % 2 === 0
    ? {
        id: `text_${index}`,
        type: 'text',
        fontAsset: 'serif',
        text: `Line ${index}`,
        fontSize: 48,
        position: [0.5, 0.12],
        color: [1, 1, 1],
        studioParent: 'texts',
      }
    : {
        id: `media_${index}`,
        type: 'media',
        name: `Sticker ${index}`,
        source: 'sticker',
        attachment: 'frame',
        transform: { position: [0.5, 0.5], size: [0.3, 0.3], rotation: 0 },
        opacity: 1,
        blendMode: 'normal',
        fit: 'contain',
        stage: 'after3D',
        enabled: true,
      },
);
const text = JSON.stringify({
  type: 'effect',
  metadata: { studioGroups: { texts: { kind: 'text', name: 'Texts' } } },
  assets: { sticker: { type: 'texture', file: 'assets/sticker.png', required: true } },
  layers,
});
/**
 * Parsed once ahead of the measurement, so the stack's time includes no parsing, and both sides
 * work from the same content.
 */
const manifest = JSON.parse(text) as FilterManifest;

await measure('Layer stack of 1,000 layers against parsing their manifest', {
  ours: () => {
    for (let run = 0; run < repeats; run += 1) buildLayerStack(manifest);
  },
  bare: () => {
    // Parses the full text anew in each run; the result is dropped, as only the time matters.
    for (let run = 0; run < repeats; run += 1) JSON.parse(text);
  },
});
