import { expect, test } from 'vitest';
import type { ProjectAsset } from '../projectRecord';
import {
  findAssetEntryKey,
  findEntryKeyByFileName,
  resolveAssetKey,
  uniqueAssetKey,
} from './assetKeys';

const entries = {
  headPicture: { type: 'image', file: 'head.png' },
  head: { type: 'model3d', file: 'assets/head.glb' },
  left: { type: 'texture', file: 'assets/left/dot.png' },
  right: { type: 'texture', file: 'assets/right/dot.png' },
  clouds: { type: 'sequence', folder: 'sky/clouds' },
  broken: null as never,
};

test.each([
  ['assets/head.glb', 'head'],
  ['head.png', 'headPicture'],
  ['models\\head.vrm', 'headPicture'],
  ['assets/right/dot.png', 'right'],
  ['dot.png', 'left'],
  ['Head.png', undefined],
])('%s belongs to the entry %s', (path, key) => {
  expect(findEntryKeyByFileName(entries, path)).toBe(key);
});

test('an asset keeps to its own entry while that exists', () => {
  const asset = (manifestKey?: string): ProjectAsset => ({
    id: 'a',
    type: 'model',
    name: 'head.glb',
    metadata: {},
    manifestKey,
  });
  expect(findAssetEntryKey(entries, asset('left'))).toBe('left');
  expect(findAssetEntryKey(entries, asset('constructor'))).toBe('head');
  expect(findAssetEntryKey(undefined, asset())).toBeUndefined();
});

test.each([
  [['head', 'head_2'], 'head', 'head_3'],
  [['head', 'head_2'], 'head_2', 'head_3'],
  [['head'], 'hat', 'hat'],
  [[], 'toString', 'toString'],
])('with %j taken, %s becomes %s', (taken, key, unique) => {
  const declared = Object.fromEntries(taken.map((name) => [name, {}]));
  expect(uniqueAssetKey(declared, key)).toBe(unique);
});

test.each([
  ['', undefined],
  ['left', 'left'],
  ['assets/right/dot.png', 'right'],
  ['head.glb', 'head'],
  ['clouds', 'clouds'],
  ['sky/clouds', 'clouds'],
  ['toString', undefined],
])('the reference "%s" means the key %s', (reference, key) => {
  expect(resolveAssetKey({ assets: entries }, reference)).toBe(key);
});
