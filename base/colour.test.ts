/*
 * Checks that hex colours are read strictly and that the conversion to hue, saturation and
 * brightness can be undone without loss.
 */
import { expect, test } from 'vitest';
import { formatHexColour, hsvToRgb, parseHexColour, rgbToHsv } from './colour';

test.each([
  ['abc', '#aabbcc'],
  [' #ABCDEF ', '#abcdef'],
  ['#abcd', null],
  ['##abcdef', null],
  ['', null],
])('"%s" reads as %s', (text, expected) => {
  // A null passes through the && unformatted, so it can be compared with the expected null.
  const colour = parseHexColour(text);
  expect(colour && formatHexColour(colour)).toBe(expected);
});

test('colours survive the way through hue, saturation and brightness', () => {
  for (const hex of ['#000000', '#808080', '#ff0000', '#3f7fb5', '#d9b399', '#fe01ff', '#00ff7f']) {
    expect(formatHexColour(hsvToRgb(rgbToHsv(parseHexColour(hex)!)))).toBe(hex);
  }
  // Grey has no hue of its own, so 0 is the agreed value.
  expect(rgbToHsv({ r: 9, g: 9, b: 9 })).toMatchObject({ h: 0, s: 0 });
  expect(hsvToRgb({ h: -60, s: 1, v: 1 })).toEqual(hsvToRgb({ h: 300, s: 1, v: 1 }));
  expect(hsvToRgb({ h: 360, s: 1, v: 1 })).toEqual({ r: 255, g: 0, b: 0 });
});
