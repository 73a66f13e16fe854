/*
 * An abbreviated side, as in EyeBlink_L, finds nothing, because only case and punctuation are
 * levelled out.
 */
import { expect, test } from 'vitest';
import { matchArkitBlendshape } from './morphNames';

test('shapes find their blendshape by name, whatever its case and punctuation', () => {
  const names = ['eye_blink_left', 'Neutral', 'EyeBlink_L', 'tongueOut'];
  expect(names.map(matchArkitBlendshape)).toEqual([
    'eyeBlinkLeft',
    '_neutral',
    undefined,
    undefined,
  ]);
});
