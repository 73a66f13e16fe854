import { expect, test } from 'vitest';
import type { FilterLayer, FilterManifest } from '../filterManifest';
import { addTextLayer, parseParamBinding, removeTextGroup, textLayersInGroup } from './textLayers';

const font = { assets: { serif: { type: 'font', file: 'a.ttf' } } };

test('a text needs a font', () => {
  expect(addTextLayer({ layers: [{ id: 'a', type: 'text', fontAsset: '' }] }, 'g')).toBeNull();
});

test('texts get ids of their own and stand below each other', () => {
  const layers: FilterLayer[] = [
    { id: 'text_1', type: 'text', fontAsset: 'sans' },
    { id: 'text_2', type: 'text' },
    { id: 'text_3', type: 'media' },
  ];
  let manifest: FilterManifest | null = { ...font, layers };
  for (let count = 0; manifest && count < 12; count += 1) manifest = addTextLayer(manifest, 'g');
  const texts = textLayersInGroup(manifest!, 'g').map(({ layer }) => layer);
  expect(texts[0]).toMatchObject({ id: 'text_4', fontAsset: 'sans', position: [0.5, 0.12] });
  expect(texts[3]?.position?.[1]).toBeCloseTo(0.36);
  expect(texts.slice(10).map(({ position }) => position?.[1])).toEqual([0.92, 0.92]);
  expect(new Set(texts.map(({ id }) => id)).size).toBe(12);
});

test.each([
  ['$PARAM(score) pts', 'score'],
  ['$PARAM()', ''],
  [' $PARAM(score)', undefined],
  ['$PARAM(score', undefined],
])('"%s" is bound to %s', (text, name) => {
  expect(parseParamBinding(text)).toBe(name);
});

test('removing a group releases its texts', () => {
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
  expect(removeTextGroup(manifest, 'nobody')).toBe(manifest);
});
