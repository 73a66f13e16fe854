/*
 * Checks how mask artwork is placed on a surface, which settings a clip plays with, and how its
 * frames advance over time.
 */
import { expect, test } from 'vitest';
import { findFaceMaskAsset, placeMaskArtwork, stepSequence } from './maskSurface';

/**
 * Places a single vertex by default, halfway across and at v = 1. The flip is off unless a case
 * overrides it, and rounding hides Float32 error.
 */
const placed = (config: object, base = [0.5, 1]) => {
  const uvs = new Float32Array(base.length);
  placeMaskArtwork(base, uvs, { flipUvY: false, ...config });
  return [...uvs].map((value) => Number(value.toFixed(3)));
};

// Scale 2 gives 0.5 / 2 + 0.5 = 0.75, and with the flip 1 - 0.75 = 0.25. Scale 0 counts as 0.01,
// which lands far outside and is held at 3.
test.each([
  [{}, [0.5, 1]],
  [{ scale: 2 }, [0.5, 0.75]],
  [{ scale: 0 }, [0.5, 3]],
  [{ rotation: [0, 0, 90] }, [0, 0.5]],
  [{ position: [15.48619, 0, 0] }, [1.5, 1]],
  [{ flipUvY: undefined, scale: 2 }, [0.5, 0.25]],
])('artwork placed by %j', (config, uv) => {
  expect(placed(config)).toEqual(uv);
});

test('a clip plays as its entry says, however it was imported', () => {
  const file = { type: 'sequence', name: 'fog', originalPath: 'assets/fog', fps: 24 } as const;
  const assets = [{ ...file, id: 'f', manifestKey: 'fog', loop: false, metadata: {} }];
  // Has no fps, so the 24 of the asset stands, while its loop overrides the asset's.
  const fog = { type: 'sequence', folder: 'fog', loop: true };
  const mask = { enabled: true, textureFile: 'fog' };
  const shown = findFaceMaskAsset(mask, { assets: { fog } }, assets);
  expect(shown).toMatchObject({ id: 'f', fps: 24, loop: true });
});

test('a late frame skips ahead and keeps the rest of its time', () => {
  const clip = { count: 10, rate: 25, loops: true };
  // At 25 a second a frame lasts 40 ms, so 130 ms pass three: 8 + 3 wraps to 1, and the 10 ms left
  // over put the step at 120.
  expect(stepSequence({ frame: 8, steppedAt: 0 }, 130, clip)).toEqual({ frame: 1, steppedAt: 120 });
  expect(stepSequence({ frame: 8, steppedAt: 0 }, 39, clip)).toEqual({ frame: 8, steppedAt: 0 });
  const once = { ...clip, loops: false };
  expect(stepSequence({ frame: 8, steppedAt: 0 }, 9000, once).frame).toBe(9);
});
