/*
 * Pins how the two roles map onto the scene's lights, once over a stored list and once over the
 * simple form. Reading and changing go by position, not by id.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { changeLight, readLight } from './keyAndFill';
import { listLights } from './lighting';

test('the first two lights of a list are the key and the fill light', () => {
  const lights = [
    { id: 'a', intensity: 2 },
    { id: 'b', intensity: 3, enabled: false },
    { id: 'c' },
  ];
  const manifest: FilterManifest = { lighting: { lights, key: { intensity: 9 } } };
  // The key reads 2 and not 9 because a list outranks the simple form; the fill reads 0 although 3
  // is stored, since it is off.
  expect([readLight(manifest, 'key')?.intensity, readLight(manifest, 'fill')?.intensity]).toEqual([
    2, 0,
  ]);
  // A direction alone leaves the light off; an intensity above zero also switches it on.
  const aimed = changeLight(manifest, 'fill', { direction: [1, 0, 0] });
  expect(listLights(aimed)[1]).toMatchObject({ enabled: false, direction: [1, 0, 0] });
  const lit = changeLight(aimed, 'fill', { intensity: 1 });
  expect(listLights(lit)[1]).toMatchObject({ enabled: true, direction: [1, 0, 0], intensity: 1 });
  expect(listLights(lit)).toHaveLength(3);
});

test('without a second light there is no fill light to change', () => {
  const manifest = { lighting: { lights: [{ id: 'a' }] } };
  expect(readLight(manifest, 'fill')).toBeUndefined();
  expect(changeLight(manifest, 'fill', { intensity: 1 })).toBe(manifest);
});

test('without a list the simple form stays simple', () => {
  // The default fill has intensity 0, so this counts as switching on and brings the direction from
  // the front.
  expect(changeLight({}, 'fill', { intensity: 1 }).lighting).toEqual({
    fill: { intensity: 1, direction: [-0.6, 0.3, 0.6] },
  });
});
