/*
 * Runs moveModel against the real project store and reads back both the files' records and the
 * manifest. The store is shared by the tests, so each one first opens a fresh project with two
 * hats at the origin.
 */
import { expect, test } from 'vitest';
import type { ModelTransform } from '../../../document/manifest/modelEntries';
import { useProjectStore } from '../../../document/store/projectStore';
import { moveModel } from './modelMoves';

const store = useProjectStore.getState;
const at = (x: number): ModelTransform => ({
  position: [x, 0, 0],
  rotation: [0, 0, 0],
  scale: [1, 1, 1],
});

function openHats(): void {
  store().createNewProject('hats');
  const entry = (file: string) => ({ type: 'model3d', file, position: [0, 0, 0] as const });
  store().updateManifest({
    ...store().project!.manifest,
    assets: { a: entry('a.glb'), b: entry('b.glb') },
  });
  for (const id of ['a', 'b']) {
    store().addAsset({ id, type: 'model', name: `${id}.glb`, metadata: {} });
  }
}

test('each drag is one step of the filter, however soon it follows another edit', () => {
  openHats();
  const places = () =>
    Object.values(store().project!.manifest.assets!).map(({ position }) => position?.[0]);
  moveModel('a', { from: at(0), to: at(1), part: 'position' });
  moveModel('b', { from: at(0), to: at(2), part: 'position' });
  moveModel('a', { from: at(1), to: at(3), part: 'position' });
  // The three drags leave the hats at 3 and 2. Each undo takes back one drag, giving 1,2 then 1,0
  // then 0,0; had two of them merged, a pair would be missing here.
  const seen = (['undo', 'undo', 'undo', 'redo', 'redo'] as const).map((step) => {
    store()[step]();
    return places().join();
  });
  expect(seen).toEqual(['1,2', '1,0', '0,0', '1,0', '1,2']);
});

test('a drag keeps typed values that are yet to be applied', () => {
  openHats();
  store().setAssetTransform('a', { position: [7, 0, 0], rotation: [0, 90, 0] });
  // Only y differs between start and end, so the record keeps its typed x of 7 and takes y 4,
  // while the manifest gets the dragged position whole.
  const up = { ...at(0), position: [0, 4, 0] } as const;
  moveModel('a', { from: at(0), to: up, part: 'position' });
  expect(store().project).toMatchObject({
    assets: [{ transform: { position: [7, 4, 0], rotation: [0, 90, 0] } }, {}],
    manifest: { assets: { a: { position: [0, 4, 0] } } },
  });
});

test('a drag takes the place of a usual place that counts from elsewhere', () => {
  openHats();
  // The typed y of 10 counts from another anchor, so it must not survive the drag as the 7 above
  // does.
  store().setAssetTransform('a', { position: [0, 10, 0], faceAnchor: 'canonical' });
  moveModel('a', { from: at(0), to: at(3), part: 'position' });
  const { assets, manifest } = store().project!;
  expect(assets[0]!.transform).toMatchObject({ position: [3, 0, 0], faceAnchor: undefined });
  expect(manifest.assets!.a).not.toHaveProperty('faceAnchor');
});
