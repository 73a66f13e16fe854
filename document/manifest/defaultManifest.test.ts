/*
 * Pins toDisplayName's rules: underscores become spaces, and only runs of ASCII letters and digits
 * get a capital.
 */
import { expect, test } from 'vitest';
import { toDisplayName } from './defaultManifest';

test.each([
  ['my_cool_fx', 'My Cool Fx'],
  ['neon-glow_v2', 'Neon-Glow V2'],
  ['camelCase', 'CamelCase'],
  ['2x_zoom', '2x Zoom'],
  ['café_noir', 'Café Noir'],
  ['über_cat', 'üBer Cat'],
])('%s is shown as %s', (name, shown) => {
  expect(toDisplayName(name)).toBe(shown);
});
