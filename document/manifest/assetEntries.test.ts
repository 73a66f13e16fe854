/*
 * Checks what declaring a file does to a manifest that may already know it. Most cases feed a
 * result back in: adding the same file again must change nothing, whether the author has edited
 * its entry or it sits under a numbered key. The rest pin the stored path for each type and the
 * separate route that scripts take.
 */
import { expect, test } from 'vitest';
import { sizedModel } from '../../gltf/testing/sizedModel';
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { addManifestAssetEntry } from './assetEntries';
import { mergeAtPointer } from './pointer';

function asset(type: ProjectAsset['type'], name: string, more: object = {}): ProjectAsset {
  return { id: name, type, name, metadata: {}, ...more };
}

/**
 * Adds one by one, so each file meets the entries of those before it. No key is passed, which
 * leaves the choice to the code under test.
 */
const add = (manifest: FilterManifest, ...added: ProjectAsset[]) =>
  added.reduce((all, one) => addManifestAssetEntry(all, one), manifest);

test('adding a model again keeps where the author put it', () => {
  const head = asset('model', 'head.glb', { originalPath: 'assets/head.glb' });
  const added = add({}, head);
  expect(added.assets).toEqual({
    head: {
      type: 'model3d',
      file: 'head.glb',
      scale: 1,
      position: [0, 0, 0],
      rotation: [0, 0, 0],
      faceOcclusion: true,
    },
  });
  const moved = mergeAtPointer(added, '/assets/head', { position: [1, 2, 3] });
  // Scale and placement are written just for a model without an entry; afterwards only type and
  // location are renewed.
  expect(add(moved, head)).toEqual(moved);
});

test('a model in metres starts in the size that it was made in', () => {
  const hat = asset('model', 'hat.glb', { data: sizedModel(0.25) });
  const added = add({}, hat);
  // The start scale depends on the model's data; the head above, which has none, starts at 1.
  expect(added.assets?.hat).toMatchObject({ scale: 100 });
  const shrunk = mergeAtPointer(added, '/assets/hat', { scale: 2 });
  expect(add(shrunk, hat)).toEqual(shrunk);
});

test('a file never takes over the entry of another file', () => {
  const model = asset('model', 'logo.glb');
  const picture = asset('texture', 'logo.png', { originalPath: 'assets/logo.png' });
  const both = add({}, model, picture);
  expect(both.assets?.logo).toMatchObject({ type: 'model3d', file: 'logo.glb' });
  // "logo" is free of neither file nor type conflict, as it names logo.glb, so the picture moves
  // on to the next number.
  expect(both.assets?.logo_2).toEqual({ type: 'texture', file: 'assets/logo.png' });
  // The picture is found again under logo_2, so no logo_3 appears.
  expect(add(both, picture)).toEqual(both);
  // An explicit key skips that search and replaces type and file, while the model's other members,
  // such as its scale, stay.
  expect(addManifestAssetEntry(both, picture, 'logo').assets?.logo).toMatchObject({
    type: 'texture',
    scale: 1,
  });
});

// A texture keeps its full path, whereas an image directly in "assets/" shrinks to its bare name.
// The font lies deeper, so its path stays.
test.each([
  [asset('texture', 'a.png', { originalPath: 'assets/a.png' }), { file: 'assets/a.png' }],
  [asset('image', 'a.png', { originalPath: 'assets/a.png' }), { file: 'a.png' }],
  [asset('font', 'a.ttf', { originalPath: 'assets/fonts/a.ttf' }), { file: 'assets/fonts/a.ttf' }],
  [
    asset('sequence', 'a', { originalPath: 'assets/clouds' }),
    { folder: 'clouds', frameCount: 1, fps: 24, loop: true },
  ],
])('%o is declared where the package holds it', (added, location) => {
  expect(add({}, added).assets?.a).toEqual({ type: added.type, ...location });
});

test('a second script becomes the main one and leaves the other settings', () => {
  // Settings stack up as defaults, then the manifest's own, then the script: 30 survives, and 256
  // comes from the defaults.
  const game = add({ game: { fixedHz: 30 } }, asset('script', 'a.lua'), asset('script', 'b.lua'));
  expect(game.game).toMatchObject({ script: 'scripts/b.lua', fixedHz: 30, maxBodies: 256 });
  expect(game.assets).toBeUndefined();
});
