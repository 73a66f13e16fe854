/*
 * Checks the colour and the intensity of a light, including inputs beyond their limits.
 */
import { expect, test } from 'vitest';
import { lightColour, lightIntensity } from './lightColour';

// Half grey matches full grey since brightness is divided out; 500 K counts as 1000 and 90000 K as
// 40000.
test.each([
  [1, 6500, '#fffefa'],
  [1, 6600, '#ffffff'],
  [1, 3000, '#ffb16e'],
  [0.5, 3000, '#ffb16e'],
  [1, 500, '#ff4400'],
  [1, 90000, '#98baff'],
  [0, 6500, '#000000'],
])('grey %f at %f K shines %s', (grey, kelvin, colour) => {
  expect(lightColour([grey, grey, grey], kelvin)).toBe(colour);
});

test('distance dims a light, within bounds', () => {
  // 2 / 4 is 0.5; 20 is held to 16 and 0.01 to 0.05, giving 320.
  expect([lightIntensity(2, 4), lightIntensity(20, 0.01)]).toEqual([0.5, 320]);
});
