/*
 * Feeds a table of models to startScale, covering recorded scales, converted files, measured sizes
 * and data that cannot be opened.
 */
import { expect, test } from 'vitest';
import { sizedModel } from '../../gltf/testing/sizedModel';
import type { AssetMetadata } from '../projectRecord';
import { startScale } from './startScale';

/**
 * A glTF cubic spline stores in-tangent, value and out-tangent per key, so the scales are 0.01 and
 * 0.02 and the 90s are slopes. At most 10 × 0.02 = 0.2 shows, which is below 1.
 */
const smooth = { interpolation: 'CUBICSPLINE', scales: [90, 0.01, 90, 90, 0.02, 90] };

test.each<[what: string, data: Uint8Array, scale: number, metadata?: AssetMetadata]>([
  ['in centimetres', sizedModel(10), 1],
  ['in metres', sizedModel(0.1), 100],
  [
    'as tall as a man, from a converter that writes metres',
    sizedModel(2),
    100,
    { convertedFrom: 'fbx' },
  ],
  ['that came with the program', sizedModel(700), 0.01, { startScale: 0.01 }],
  ['in centimetres that grows into view', sizedModel(10, { scales: [0, 1, 0.5] }), 1],
  ['that stays small, on a curve with steep slopes', sizedModel(10, smooth), 100],
  ['that never shows', sizedModel(10, { scales: [0] }), 1],
  ['that can’t be read', Uint8Array.of(1), 1],
])('the start size of a model %s', (_, data, scale, metadata = {}) => {
  expect(startScale({ id: 'hat', type: 'model', name: 'hat.glb', data, metadata })).toBe(scale);
});
