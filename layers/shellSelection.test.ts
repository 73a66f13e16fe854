/*
 * Checks that of several blocks around the face and hands only the face mask is selected as one
 * that can be painted on.
 */
import { expect, test } from 'vitest';
import { buildLayerStack } from '../document/stack/layerStack';
import { toShellSelection } from './shellSelection';

test('the mask’s tools come with the face mask alone', () => {
  const metadata = { faceMask: {}, handSurface: {}, hair: {}, liveFacePatches: {} };
  const selections = buildLayerStack({ metadata }).map((row) => toShellSelection(row, {}));
  const masks = selections.filter(({ kind }) => kind === 'face-mask');
  expect(masks.map(({ id }) => id)).toEqual(['meta:faceMask']);
});
