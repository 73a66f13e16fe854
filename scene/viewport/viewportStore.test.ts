/*
 * Releases two captures in the order they were registered: the first release finds another capture
 * in place and leaves it, the second finds its own and clears it.
 */
import { expect, test } from 'vitest';
import { useViewportStore } from './viewportStore';

const { getState } = useViewportStore;

test('an older viewport does not take the capture of a newer one away', async () => {
  const release = getState().registerViewportCapture(async () => 'old');
  const releaseNewer = getState().registerViewportCapture(async () => 'new');
  release();
  expect(await getState().viewportCapture?.()).toBe('new');
  releaseNewer();
  expect(getState().viewportCapture).toBeNull();
});
