/*
 * Mounts the engine view in a real browser against a fake engine, with the camera and fetch
 * replaced by spies. One test lets a single model fail and expects rendering to go on; the other
 * takes away the bridge, the engine or the camera in turn and expects a message and no download.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { mount } from '../../ui/testing/mount';
import { FakeEngine } from '../testing/fakeEngine';
import { NativeEngineView } from './NativeEngineView';

afterEach(() => vi.restoreAllMocks());

/**
 * A canvas yields a genuine MediaStream without a device or a permission prompt, so its active
 * flag can be checked.
 */
const newCamera = () => {
  const picture = document.createElement('canvas');
  picture.getContext('2d')?.fillRect(0, 0, 9, 9);
  return picture.captureStream();
};

test('a missing model is named and the filter still runs on the camera', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const stream = newCamera();
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(stream);
  vi.spyOn(window, 'fetch').mockImplementation(
    async (address) => new Response('', { status: String(address).includes('hair') ? 404 : 200 }),
  );
  const engine = new FakeEngine().install();
  mount(<NativeEngineView />);
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('models missing: kelvra_hair_matte');
  await expect.element(page.getByText('rendering')).toBeVisible();
  await expect.poll(() => engine.loop).not.toBeNull();
  // Still active, so the missing model didn't lead the view to stop the camera.
  expect(stream.active).toBe(true);
});

test.each([
  ['the bridge', () => delete window.kelvraNative, /kelvraNative is missing/],
  [
    'the engine',
    () =>
      new FakeEngine({
        // The reason given here has to reappear in the alert, after "native engine unavailable: ".
        available: async () => ({ available: false, reason: 'no native engine for linux/x64' }),
      }).install(),
    'native engine unavailable: no native engine for linux/x64',
  ],
  ['the camera', () => new FakeEngine().install(), 'camera: Permission denied'],
] as const)('without %s it says so and loads nothing', async (_, install, message) => {
  // The camera refuses in every row, yet in the first two the alert must name the bridge or the
  // engine.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(
    new Error('Permission denied'),
  );
  const fetched = vi.spyOn(window, 'fetch');
  install();
  mount(<NativeEngineView />);
  await expect.element(page.getByRole('alert')).toHaveTextContent(message);
  expect(fetched).not.toHaveBeenCalled();
});
