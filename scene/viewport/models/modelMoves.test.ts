import { expect, test } from 'vitest';
import type { ModelTransform } from '../../../document/manifest/modelEntries';
import { useProjectStore } from '../../../document/store/projectStore';
import { moveModel, stepModelMove } from './modelMoves';

const store = useProjectStore.getState;
const at = (x: number): ModelTransform => ({
  position: [x, 0, 0],
  rotation: [0, 0, 0],
  scale: [1, 1, 1],
});

test('models go back one move at a time, each to its own place, and forth again', () => {
  store().createNewProject('hats');
  const entry = (file: string) => ({ type: 'model3d', file, position: [0, 0, 0] as const });
  store().updateManifest({
    ...store().project!.manifest,
    assets: { a: entry('a.glb'), b: entry('b.glb') },
  });
  for (const id of ['a', 'b']) {
    store().addAsset({ id, type: 'model', name: `${id}.glb`, metadata: {} });
  }
  const places = () =>
    Object.values(store().project!.manifest.assets!).map(({ position }) => position?.[0]);

  moveModel('a', { from: at(0), to: at(1), part: 'position' });
  moveModel('b', { from: at(0), to: at(2), part: 'position' });
  moveModel('a', { from: at(1), to: at(3), part: 'position' });
  const seen = (['undo', 'undo', 'undo', 'undo', 'redo', 'redo', 'redo', 'undo'] as const).map(
    (step) => {
      stepModelMove(step);
      return places().join();
    },
  );
  expect(seen).toEqual(['1,2', '1,0', '0,0', '0,0', '1,0', '1,2', '3,2', '1,2']);

  store().removeAsset('b');
  stepModelMove('undo');
  expect(places()).toEqual([1]);
});
