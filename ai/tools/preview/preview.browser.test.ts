/*
 * Runs the preview tools through the same call helper for starting, looking, placing models and
 * measuring the face. Fake captures, a fake viewport and a fake engine stand in for the real
 * drawing, and the stores they register in are shared by the tests. The hooks therefore undo the
 * capture, the playing flag and the list of undrawn parts after each test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { CapturePreview } from '../../../engine/previewCapture';
import { usePreviewSource } from '../../../engine/previewSource';
import { FakeEngine } from '../../../engine/testing/fakeEngine';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { useViewportStore } from '../../../scene/viewport/viewportStore';
import { call, file, startEditing } from '../testing';

/**
 * These three bytes are "AQID" in base64, the text the frame test looks for.
 */
const png = Uint8Array.of(1, 2, 3);
const still: CapturePreview = async () => ({
  webm: new Uint8Array(),
  png,
  width: 720,
  height: 1280,
  durationSeconds: 0,
});

/**
 * Does nothing at first, so that capturing and the cleanup can call it before anything is
 * registered.
 */
let release = () => {};
/**
 * Releases the previous capture first, so a test can swap captures half way.
 */
const capturing = (capture: CapturePreview) => {
  release();
  release = useEnginePreview.getState().registerCapture(capture);
};

beforeEach(() => startEditing({ assets: { hat: { type: 'model3d', file: 'hat.glb' } } }));
afterEach(() => {
  release();
  usePreviewSource.getState().setPlaying(false);
  useEnginePreview.getState().setNotDrawn(null);
});

test('the preview starts on the sample person, never on the camera', async () => {
  usePreviewSource.getState().chooseCamera();
  // The first capture brings the count to 0 and throws, the second brings it to -1 and delivers.
  // start_preview must outlast the first failure.
  let failures = 1;
  capturing(async (request) => {
    failures -= 1;
    if (failures >= 0) throw new Error('Start the engine preview before generating preview files.');
    return still(request);
  });
  expect(await call('start_preview')).toMatchObject({ ok: true, running: true });
  expect(usePreviewSource.getState()).toMatchObject({ kind: 'sample-video', playing: true });
});

test('a frame comes with what this preview cannot draw', async () => {
  // The refusals come in the order of the checks: first a stopped preview, then a playing one
  // without a capture.
  expect((await call('observe_frame')).error).toMatch(/^The preview is stopped/);
  usePreviewSource.getState().setPlaying(true);
  expect((await call('observe_frame')).error).toMatch(/^Cannot capture a frame/);
  capturing(still);
  useEnginePreview.getState().setNotDrawn(['Hair']);
  expect(await call('observe_frame')).toMatchObject({
    observed: 'A 720x1280 frame of the current filter on the sample person.',
    note: expect.stringContaining('Hair'),
    __image: { mimeType: 'image/png', dataBase64: 'AQID' },
  });
  // An empty list means nothing is left undrawn, so the note has to vanish altogether.
  useEnginePreview.getState().setNotDrawn([]);
  expect(await call('observe_frame')).not.toHaveProperty('note');
  capturing(async (request) => ({ ...(await still(request)), hasShortTrails: true }));
  expect((await call('observe_frame')).note).toMatch(/trails/);
});

test('a preview that stops under way ends the wait', async () => {
  usePreviewSource.getState().setPlaying(true);
  // Stops the preview during the capture itself. The error alone would lead to another try; the
  // playing flag, looked at before that try, ends the wait.
  capturing(async () => {
    usePreviewSource.getState().setPlaying(false);
    throw new Error('Gone.');
  });
  expect((await call('observe_frame')).error).toMatch(/^The preview was stopped while waiting/);
});

test('a placement counts as seen once it was looked at', async () => {
  startEditing({ assets: { hat: { type: 'model3d', file: 'hat.glb' } } }, [
    { ...file('assets/hat.glb', 'model'), visible: false },
  ]);
  const moved = await call('set_model_transform', { modelId: 'hat', position: [0, 1, 0] });
  expect(moved.verify).toMatch(/^NOT VERIFIED/);
  // A refused axis shows nothing, so the placement must still count as unobserved in the next
  // call.
  expect((await call('observe_3d', { axis: 'side' })).error).toContain('front, back, left, right');
  expect((await call('stop_preview')).verify).toContain('never observed');

  const { registerViewportCapture } = useViewportStore.getState();
  // A fresh canvas is fully transparent. The returned picture has to differ from it, which shows
  // that a ground was painted underneath.
  const nothingDrawn = document.createElement('canvas').toDataURL('image/png');
  const endCapture = registerViewportCapture(async () => nothingDrawn);
  const seen = await call('observe_3d', { axis: 'LEFT' });
  expect(seen).toMatchObject({ axis: 'left', __image: { mimeType: 'image/png' } });
  expect(seen.__image).not.toMatchObject({ dataBase64: nothingDrawn.split(',')[1] });
  endCapture();
  // The exact match matters here: once the model was seen, no verify field may remain.
  expect(await call('stop_preview')).toEqual({ ok: true });
});

test('the face is measured from the landmarks of the running engine', async () => {
  // Room for 478 points with an x and a y each, all in the middle until the four outline points
  // are set.
  const data = new Float32Array(956).fill(0.5);
  // Forehead, chin and cheeks. The crown lies above the forehead by 0.6 of the face height: 0.3 +
  // 0.6 * (0.3 - 0.7) = 0.06.
  const points = { 10: [0.5, 0.3], 152: [0.5, 0.7], 234: [0.3, 0.5], 454: [0.7, 0.5] };
  for (const [index, point] of Object.entries(points)) data.set(point, Number(index) * 2);
  const answer = (count: number) =>
    new FakeEngine({ readLandmarks: async () => ({ ok: true, count, data }) }).install();
  answer(478);
  expect(await call('read_alignment')).toMatchObject({
    face: { center: [0.5, 0.5], faceWidth: 0.4, faceHeight: 0.4, crown: [0.5, 0.06] },
    models: [],
  });
  answer(0);
  expect((await call('read_alignment')).error).toMatch(/^No face is currently tracked/);
  // With 454 points the last index is 453, so the right cheek at 454 is just out of reach.
  answer(454);
  expect((await call('read_alignment')).error).toMatch(/^Core face landmarks are missing/);
  window.kelvraNative = undefined;
  expect((await call('read_alignment')).error).toMatch(/^Live landmarks are unavailable/);
});
