/*
 * Checks that a grading shader carries its own options: each set is built into GLSL, parsed back
 * and compared with what should survive. The shader text is the only store for these choices, so a
 * changed wording on either side shows up here.
 */
import { expect, it } from 'vitest';
import {
  buildLutPassShader,
  describeLutGrade,
  isGeneratedLutPass,
  type LutPassOptions,
  lutPassDefaults,
  parseLutPassOptions,
} from './lutPassShader';

// The second item lists what reads back differently from the defaults. Sizes of 0 count as unset,
// 12.6 points round to 13, and an intensity of 0.4567 is written with three decimals as 0.457.
it.each<[Partial<LutPassOptions>, Partial<LutPassOptions>]>([
  [{}, {}],
  [{ lutSize: 0, atlasSize: 0, intensity: 1.7 }, {}],
  [
    { lutSize: 1, atlasSize: 8, intensity: -0.2 },
    { lutSize: 2, atlasSize: 16, intensity: 0 },
  ],
  [
    { lutSize: 100, samplerName: 'grade' },
    { lutSize: 64, samplerName: 'grade' },
  ],
  [
    { lutSize: 12.6, maskTarget: 'person', intensity: 0.8 },
    { lutSize: 13, maskTarget: 'person', intensity: 0.8 },
  ],
  [
    { atlasSize: 264, maskTarget: 'background', intensity: 0.4567 },
    { atlasSize: 264, maskTarget: 'background', intensity: 0.457 },
  ],
])('reads the options %o back from the shader', (options, readBack) => {
  const pass = buildLutPassShader(options);
  const expected = { ...lutPassDefaults, ...readBack };
  expect(isGeneratedLutPass(pass)).toBe(true);
  expect(parseLutPassOptions(pass, expected.samplerName)).toEqual(expected);
  expect(pass.needsMask).toBe(expected.maskTarget !== 'all');
});

it('takes the defaults from a shader without the texts', () => {
  expect(isGeneratedLutPass({ shader: 'void main() {}' })).toBe(false);
  expect(parseLutPassOptions({}, 'lut')).toEqual({ ...lutPassDefaults, samplerName: 'lut' });
});

it('describes a grade', () => {
  const place = 'applied to the camera (3D models composite on top, ungraded).';
  // 0.456 becomes 45.6 and rounds to 46%; below, 1.4 is clamped to 100%.
  expect(describeLutGrade({ intensity: 0.456, maskTarget: 'background' })).toBe(
    `Grade only the background at 46%, ${place}`,
  );
  expect(describeLutGrade({ intensity: 1.4, maskTarget: 'all' })).toBe(`Grade at 100%, ${place}`);
});
