import { expect, test } from 'vitest';
import { defaultManifest } from '../../../../document/manifest/defaultManifest';
import { useProjectStore } from '../../../../document/store/projectStore';
import { applyAnimation } from './modelSettings';

test.each([
  ['a reaction', { when: 'mouth', autoplay: false }, { when: 'mouth', autoplay: false, speed: 1 }],
  ['no autoplay', { autoplay: false, loop: true }, { autoplay: false, loop: true, speed: 1 }],
  ['what a new model does', { trigger: '', autoplay: true, loop: true }, undefined],
])('applying an animation keeps %s', (_, animation, applied) => {
  const { createNewProject, updateManifest, addAsset } = useProjectStore.getState();
  createNewProject('Hat');
  const hat = { type: 'model3d', file: 'hat.glb', animation };
  updateManifest({ ...defaultManifest, assets: { hat } });
  const file = { id: 'hat', type: 'model', name: 'hat.glb', metadata: {} } as const;
  addAsset(file);
  applyAnimation(file);
  const entry = useProjectStore.getState().project?.manifest.assets?.hat;
  expect((entry as typeof hat).animation).toEqual(applied && expect.objectContaining(applied));
});
