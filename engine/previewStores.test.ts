/*
 * Checks the two preview stores without a page, each test on freshly loaded modules. Storage is a
 * map that outlives a reload within a test, so calling startPage twice acts as a restart. The
 * tests cover registrations and frame sizes in the engine store, then preferences, snapshots and
 * the camera list in the source store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const stored = new Map<string, string>();

/** The stores as they are when the page starts. */
async function startPage() {
  // Preferences are read while the module loads, so the module cache must be emptied before the
  // imports; otherwise a second call would return the same store with its old state.
  vi.resetModules();
  const [{ usePreviewSource, ...rest }, { useEnginePreview }] = await Promise.all([
    import('./previewSource'),
    import('./useEnginePreview'),
  ]);
  return { source: usePreviewSource, preview: useEnginePreview, ...rest };
}

beforeEach(() => {
  stored.clear();
  // Must be in place before startPage, since the store reads storage as soon as it is created.
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
});
afterEach(() => vi.unstubAllGlobals());

test('a release leaves a newer registration alone', async () => {
  const { preview } = await startPage();
  const { registerCapture, registerControls } = preview.getState();
  const [first, second] = [vi.fn(), vi.fn()];
  const releaseFirst = registerCapture(first);
  const releaseSecond = registerCapture(second);
  // The first release comes late, when the second capture is already registered, and must not
  // clear it; only the holder's own release leads back to null.
  releaseFirst();
  expect(preview.getState().capture).toBe(second);
  releaseSecond();
  expect(preview.getState().capture).toBeNull();

  const releaseControls = registerControls(first, vi.fn());
  registerControls(second, vi.fn());
  releaseControls();
  expect(preview.getState().start).toBe(second);
});

test('a size without pixels or without change notifies nobody', async () => {
  const { preview } = await startPage();
  const { setRenderSize } = preview.getState();
  setRenderSize(720, 1280);
  // Subscribed after the first size, so only the two calls that should change nothing could be
  // heard.
  const heard = vi.fn();
  preview.subscribe(heard);
  setRenderSize(0, 720);
  setRenderSize(720, 1280);
  expect(heard).not.toHaveBeenCalled();
  expect(preview.getState().renderSize).toEqual({ width: 720, height: 1280 });
});

test('viewing preferences survive a restart, and damaged or refused storage does no harm', async () => {
  // Every object inherits a toString, so a lookup in the labels with "in" would accept this text.
  // Comparing with the listed keys rejects it.
  stored.set('kelvra.studio.targetAspect', 'toString');
  const { source } = await startPage();
  expect(source.getState()).toMatchObject({ targetAspect: 'source', meshQuality: 'lite' });
  source.getState().setTargetAspect('4:5');
  source.getState().setModelSet('tovrik-new');
  source.getState().setSafeArea(true);
  const expected = { targetAspect: '4:5', modelSet: 'tovrik-new', safeArea: true };
  expect((await startPage()).source.getState()).toMatchObject(expected);

  // Reading or writing now throws a TypeError, which the preference helpers catch. The map still
  // holds '4:5', so getting "source" shows that the default was used, while safeArea still changes
  // in memory.
  vi.stubGlobal('localStorage', undefined);
  const { source: unstored } = await startPage();
  unstored.getState().setSafeArea(true);
  expect(unstored.getState()).toMatchObject({ targetAspect: 'source', safeArea: true });
});

test('choosing a source stops the preview; a sample keeps the camera for later', async () => {
  const { source, previewSourceSnapshot } = await startPage();
  const { chooseCamera, chooseBundled, importMedia, setPlaying, applySnapshot } = source.getState();
  chooseCamera('front');
  setPlaying(true);
  chooseBundled('sample-video');
  expect(source.getState()).toMatchObject({ deviceId: 'front', playing: false });

  importMedia('image', 'face.png', 'image/png', Uint8Array.of(1, 2, 255));
  // JSON turns the bytes into an object, {"0":1,"1":2,"2":255}, which has no length. Object.values
  // makes it the list [1, 2, 255], which applySnapshot can turn back into bytes.
  const snapshot = JSON.parse(JSON.stringify(previewSourceSnapshot()), (key, value) =>
    key === 'data' ? Object.values(value) : value,
  );
  // Clears both the camera and the media, so the values expected below can only come from the
  // snapshot.
  chooseCamera();
  applySnapshot(snapshot);
  const media = { name: 'face.png', mime: 'image/png', data: Uint8Array.of(1, 2, 255) };
  expect(source.getState()).toMatchObject({ kind: 'image', deviceId: 'front', media });
});

test('cameras are listed, a vanished one falls back to automatic, a failure keeps the list', async () => {
  const camera = (deviceId: string, label = '') => ({ kind: 'videoinput', deviceId, label });
  const enumerateDevices = vi.fn(
    async (): Promise<unknown> => [
      { kind: 'audioinput', deviceId: 'mic', label: '' },
      camera('a'),
      camera('b', 'Studio'),
    ],
  );
  vi.stubGlobal('navigator', { mediaDevices: { enumerateDevices } });
  const { source } = await startPage();
  source.getState().chooseCamera('gone');
  await source.getState().refresh();
  const devices = [
    { deviceId: 'a', label: 'Camera 1', note: 'Allow the camera to see its name' },
    { deviceId: 'b', label: 'Studio' },
  ];
  expect(source.getState()).toMatchObject({ devices, deviceId: null, enumerated: true });
  // The store looks up navigator at each call, so the same store meets the failure and can show
  // that its earlier list is kept.
  enumerateDevices.mockRejectedValue(new Error('blocked'));
  await source.getState().refresh();
  expect(source.getState()).toMatchObject({ devices, error: 'blocked' });
});
