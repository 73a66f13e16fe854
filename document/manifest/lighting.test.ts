/*
 * Follows the scene's lighting through its two stored forms: the simple key and fill light, and
 * the list that replaces them. The cases check when an edit turns one form into the other, what
 * the simple form mirrors afterwards, and how models lose lighting of their own along the way.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { stripLegacyModelLighting } from './legacyModelLighting';
import {
  addLight,
  lightingDefaults,
  listLights,
  readLighting,
  removeLight,
  updateLight,
  updateLighting,
} from './lighting';

/**
 * The entries carry no id, so they are read as light-0, light-1 and so on, each with its index as
 * intensity.
 */
const lights = (count: number): FilterManifest => ({
  lighting: { lights: Array.from({ length: count }, (_, index) => ({ intensity: index })) },
});

test('missing and ill-typed values read as the defaults', () => {
  expect(readLighting({})).toEqual(lightingDefaults);
  // An unknown tone mapping, a vector of two numbers and a null block each fall back on their own.
  const odd = { toneMapping: 'filmic', key: { direction: [1, 2] }, fill: null };
  expect(readLighting({ lighting: odd })).toEqual(lightingDefaults);
  expect(listLights({}).map(({ id, enabled }) => [id, enabled])).toEqual([
    ['key', true],
    ['fill', false],
  ]);
});

test('the first edit of the list turns the simple form into one', () => {
  const added = addLight({});
  expect(listLights(added)).toHaveLength(3);
  expect(added.lighting).toMatchObject({
    key: { intensity: 0.3, direction: [0.3, 1, 0.5] },
    fill: { intensity: 0 },
  });
  // A fill that is off is mirrored by its intensity alone.
  expect(added.lighting?.fill).not.toHaveProperty('direction');
});

test('eight lights are read, kept and enough', () => {
  const many = lights(10);
  expect(listLights(many)).toHaveLength(8);
  expect(addLight(many)).toBe(many);
  // An edit stores the eight lights that were read, so the last two of the ten are dropped for
  // good.
  const edited = updateLight(many, 'light-1', { enabled: false });
  expect(edited.lighting?.lights).toHaveLength(8);
  expect(edited.lighting).toMatchObject({ key: { intensity: 0 }, fill: { intensity: 0 } });
  expect(updateLight(many, 'nobody', { intensity: 1 })).toBe(many);
});

test('the key light stays in the simple form while that can say it', () => {
  expect(updateLight({}, 'key', { intensity: 1 }).lighting).toEqual({
    key: { intensity: 1, direction: [0.3, 1, 0.5] },
  });
  // The simple form has no place for a colour, so both lights move into a list.
  expect(updateLight({}, 'key', { color: [1, 0, 0] }).lighting?.lights).toHaveLength(2);
});

test('a list without lights gives way to the key and fill light', () => {
  // This edit mirrors light-0 into the key block, which is why intensity 5 outlives the list.
  const one = updateLight(lights(1), 'light-0', { intensity: 5 });
  expect(removeLight(one, 'light-0').lighting).toEqual({
    key: { intensity: 5, direction: [0, 0, 1] },
    fill: { intensity: 0 },
  });
});

/**
 * Equals the default fill direction, so a stored copy of it counts as not aimed.
 */
const back = [-0.6, 0.3, -0.6];
test.each([
  ['switched on', undefined, 0.5, { intensity: 0.5, direction: [-0.6, 0.3, 0.6] }],
  ['switched on again', { direction: back }, 1, { intensity: 1, direction: [-0.6, 0.3, 0.6] }],
  ['switched on where aimed', { direction: [1, 0, 0] }, 1, { direction: [1, 0, 0], intensity: 1 }],
  ['turned up', { intensity: 1 }, 2, { intensity: 2, direction: back }],
  ['switched off', { intensity: 1 }, 0, { intensity: 0 }],
])('a fill light that is %s', (_, fill, fillIntensity, expected) => {
  expect(updateLighting({ lighting: { fill } }, { fillIntensity }).lighting?.fill).toEqual(
    expected,
  );
});

test('models give up the lighting that says nothing', () => {
  const manifest: FilterManifest = {
    assets: {
      'a/b': { type: 'model3d', ambient: 0.6, diffuse: 0.5, lightDirection: [0, 1, 0] },
      picture: { type: 'image', ambient: 0.6 },
    },
  };
  // Ambient 0.6 is the neutral value and goes; diffuse 0.5 differs from the neutral 0.4 and stays,
  // as does a direction. The image isn't a model, so its ambient is left alone.
  const edited = updateLighting(manifest, { ambientIntensity: 1 });
  expect(edited.assets).toEqual({
    'a/b': { type: 'model3d', diffuse: 0.5, lightDirection: [0, 1, 0] },
    picture: { type: 'image', ambient: 0.6 },
  });
  expect(stripLegacyModelLighting(manifest, false).assets?.['a/b']).toEqual({ type: 'model3d' });
});
