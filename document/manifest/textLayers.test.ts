/*
 * Checks which texts count as parameter bindings and what removing a text group leaves behind.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { parseParamBinding, removeTextGroup } from './textLayers';

test.each([
  ['$PARAM(score) pts', 'score'],
  ['$PARAM()', ''],
  [' $PARAM(score)', undefined],
  ['$PARAM(score', undefined],
])('"%s" is bound to %s', (text, name) => {
  expect(parseParamBinding(text)).toBe(name);
});

test('removing a group releases its texts', () => {
  // The slash in the group's name must be taken as part of one key, not as a step between two.
  const manifest: FilterManifest = {
    metadata: { studioGroups: { 'a/b': { kind: 'text' } } },
    layers: [
      { id: 'x', type: 'text', studioParent: 'a/b' },
      { id: 'y', type: 'text', studioParent: 'other' },
    ],
  };
  expect(removeTextGroup(manifest, 'a/b')).toEqual({
    metadata: {},
    layers: [
      { id: 'x', type: 'text' },
      { id: 'y', type: 'text', studioParent: 'other' },
    ],
  });
  // An unknown group changes nothing, so the same object is expected.
  expect(removeTextGroup(manifest, 'nobody')).toBe(manifest);
});
