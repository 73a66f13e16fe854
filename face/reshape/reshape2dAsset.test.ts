/*
 * Checks how a damaged manifest block is read into an asset, when such an asset counts as changing
 * nothing, and that feature ids differ. The parsed result of the first test also serves its
 * neutral checks, so the damaged input decides those too.
 */
import { expect, test } from 'vitest';
import { isReshape2dNeutral, newReshapeFeatureId, parseReshape2dAsset } from './reshape2dAsset';

/**
 * Lies outside 0 to 1 and comes back as it is: radius, strength and intensity are clamped,
 * coordinates aren't.
 */
const centre = { u: 2, v: -1 };

test('a damaged block yields a usable asset', () => {
  expect(parseReshape2dAsset(null)).toEqual({ version: 1, enabled: true, features: [] });
  // Numbers out of range go to the nearest limit, as radius 0 to 0.01 and 5 to 1, while the text
  // '1' isn't a number and gives the default 0.5. A feature that loses all its strokes is dropped
  // with them.
  const asset = parseReshape2dAsset({
    version: 7,
    enabled: 0,
    features: [
      {
        id: 'a',
        name: '  ',
        intensity: 150,
        strokes: [
          { brush: 'bloat', centre, radius: 0, strength: '1', dir: centre },
          { brush: 'drag', centre: { ...centre, w: 1 }, radius: 5, dir: { u: 1 } },
          { brush: 'drag', centre, dir: centre },
          { brush: 'Bloat', centre },
          { brush: 'shrink', centre: { u: 0.5 } },
        ],
      },
      { id: 'dropped', strokes: [{ brush: 'bloat' }] },
      { name: ' Nose ', intensity: -5, symmetric: false, strokes: [{ brush: 'shrink', centre }] },
    ],
  });
  expect(asset).toEqual({
    version: 1,
    enabled: true,
    features: [
      {
        id: 'a',
        name: 'Feature',
        intensity: 100,
        symmetric: true,
        strokes: [
          { brush: 'bloat', centre, radius: 0.01, strength: 0.5 },
          { brush: 'drag', centre, radius: 1, strength: 0.5 },
          { brush: 'drag', centre, radius: 0.12, strength: 0.5, dir: centre },
        ],
      },
      {
        id: expect.stringMatching(/^rsf_[0-9a-z]+_[0-9a-z]+$/),
        name: ' Nose ',
        intensity: 0,
        symmetric: false,
        strokes: [{ brush: 'shrink', centre, radius: 0.12, strength: 0.5 }],
      },
    ],
  });
  expect(isReshape2dNeutral(asset)).toBe(false);
  expect(isReshape2dNeutral({ ...asset, enabled: false })).toBe(true);
  // What is left has a stroke, but its intensity of -5 was clamped to 0.
  expect(isReshape2dNeutral({ ...asset, features: asset.features.slice(1) })).toBe(true);
});

test('ids made in the same millisecond differ', () => {
  expect(newReshapeFeatureId()).not.toBe(newReshapeFeatureId());
});
