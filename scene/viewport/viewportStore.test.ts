import { expect, test } from 'vitest';
import { useViewportStore } from './viewportStore';

const { getState } = useViewportStore;

test('each change of the model can be taken back, with the model it belongs to', () => {
  getState().setSelectedModelAssetId('hat');
  getState().setModelPosition([1, 2, 3]);
  getState().setModelScale([2, 2, 2]);
  getState().setSelectedModelAssetId(null);
  getState().undo();
  expect(getState().modelTransform).toMatchObject({ position: [1, 2, 3], scale: [1, 1, 1] });
  expect(getState().selectedModelAssetId).toBe('hat');
  getState().undo();
  getState().undo();
  expect(getState().modelTransform.position).toEqual([0, 0, 0]);
});

test('an older viewport does not take the capture of a newer one away', async () => {
  const release = getState().registerViewportCapture(async () => 'old');
  const releaseNewer = getState().registerViewportCapture(async () => 'new');
  release();
  expect(await getState().viewportCapture?.()).toBe('new');
  releaseNewer();
  expect(getState().viewportCapture).toBeNull();
});
