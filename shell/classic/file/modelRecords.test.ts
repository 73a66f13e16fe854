import { afterEach, expect, test } from 'vitest';
import { useProjectStore } from '../../../document/store/projectStore';
import { followOpenings } from './modelRecords';

const store = useProjectStore.getState;
const physics = { enabled: true, boneGroups: [] };
const stop = followOpenings();
afterEach(stop);

test('an opened model has the settings of the filter, and keeps what is cleared cleared', () => {
  store().loadProject({
    version: '1.0',
    name: 'hat',
    created: 1,
    modified: 1,
    manifest: {
      assets: { hat: { type: 'model3d', file: 'hat.glb', position: [0, 5, 0], physics } },
    },
    assets: [
      {
        id: 'hat',
        type: 'model',
        name: 'hat.glb',
        metadata: {},
        // As an older session left it, before another editor moved the model.
        transform: { position: [9, 9, 9], rotation: [0, 0, 0], scale: [1, 1, 1] },
      },
    ],
  });
  const model = () => store().project!.assets[0]!;
  expect(model().transform?.position).toEqual([0, 5, 0]);
  expect(model().physicsConfig).toEqual(physics);
  expect([store().isDirty, store().canUndo()]).toEqual([false, false]);

  store().setAssetPhysicsConfig('hat', null);
  store().updateManifest({ ...store().project!.manifest, description: 'edited' });
  expect(model().physicsConfig).toBeUndefined();
  store().undo();
  expect(model().physicsConfig).toEqual(physics);
});
