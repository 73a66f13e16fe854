/*
 * Runs captures in a real browser, with its own canvas, video and `MediaRecorder`, against a fake
 * engine. `play` installs the engine, opens a session and waits for its loop; `capture` then goes
 * through the store as the program does. The order of steps is read from `engine.log` or from the
 * options that reach `waitForFrame`. Source and spies are reset around each test, and `close` and
 * `canvas` always belong to the latest `play`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pause } from '../../base/pause';
import { useProjectStore } from '../../document/store/projectStore';
import { PreviewSession } from '../preview/previewSession';
import { usePreviewSource } from '../previewSource';
import { FakeEngine } from '../testing/fakeEngine';
import { useEnginePreview } from '../useEnginePreview';

/**
 * Taken while the module loads, before a test can change the source.
 */
const initialSource = usePreviewSource.getState();
/**
 * The store is read at each call, so this uses the function that is there by then.
 */
const capture: NonNullable<ReturnType<typeof useEnginePreview.getState>['capture']> = (request) =>
  useEnginePreview.getState().capture!(request);

let clip: Uint8Array;
let close: () => void;
let canvas: HTMLCanvasElement;

const video = () => document.querySelector<HTMLVideoElement>('video[src]')!;

async function play(engine: FakeEngine) {
  engine.install();
  canvas = document.createElement('canvas');
  document.body.append(canvas);
  const session = new PreviewSession(async () => new Blob());
  session.canvas = canvas;
  close = session.open();
  usePreviewSource.getState().importMedia('video', 'clip.mp4', 'video/mp4', clip);
  usePreviewSource.getState().setPlaying(true);
  // A loop means that the engine is drawing; a capture before that would have no running preview.
  await expect.poll(() => engine.loop, { timeout: 10_000 }).not.toBeNull();
}

beforeEach(async () => {
  // `true` replaces the whole state instead of merging, so no key set by an earlier test is left.
  usePreviewSource.setState(initialSource, true);
  vi.spyOn(console, 'warn').mockReturnValue();
  // Fetched once; later tests reuse the bytes.
  clip ??= new Uint8Array(await (await fetch('/preview/model-video.mp4')).arrayBuffer());
});
afterEach(() => {
  close();
  canvas.remove();
  vi.restoreAllMocks();
});

test('a high-quality recording leaves the preview at its size, playing', async () => {
  const engine = new FakeEngine();
  usePreviewSource.setState({ targetAspect: '16:9' });
  await play(engine);
  // The original is taken before the spy replaces it, or the mock would call itself.
  const { play: playVideo } = HTMLMediaElement.prototype;
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (
    this: HTMLMediaElement,
  ) {
    // A busy machine's video gets going late.
    await pause(200);
    return playVideo.call(this);
  });
  const { start } = MediaRecorder.prototype;
  vi.spyOn(MediaRecorder.prototype, 'start').mockImplementation(function (this: MediaRecorder, ms) {
    // Tells a recorder that starts on a paused video from one that starts on a moving one. Only
    // the latter writes the plain 'record' that is looked up below.
    engine.log.push(video().paused ? 'record a still' : 'record');
    start.call(this, ms);
  });
  const fractions: number[] = [];
  // The poster time lies past the end on purpose. At tempo 1 the recording runs for max(1, 0.5) s
  // = 1000 ms, and the poster is taken at min(950, 9000) = 950 ms.
  const media = await capture({
    durationSeconds: 0.5,
    posterTimeSeconds: 9,
    quality: 'high',
    onProgress: (fraction) => fractions.push(fraction),
  });
  // The high size follows the upright clip, although the preview is cut to 16:9 and goes back to
  // 1280 by 720 afterwards.
  expect(media).toMatchObject({ width: 1080, height: 1920, durationSeconds: 0.5 });
  expect([...media.webm.subarray(0, 4)]).toEqual([0x1a, 0x45, 0xdf, 0xa3]);
  const poster = await createImageBitmap(new Blob([media.png as Uint8Array<ArrayBuffer>]));
  expect([poster.width, poster.height]).toEqual([1080, 1920]);
  // Progress is held at 0.99 while recording, so 1 can only come from the finished capture.
  expect(fractions.at(-1)).toBe(1);
  // The filter starts anew, for a recording shows none of what happened before.
  const begun = engine.log.indexOf('record');
  expect(engine.log.slice(begun - 2, begun)).toEqual(['loadPackage', 'buildChain 1080 1920']);

  expect([canvas.width, canvas.height]).toEqual([1280, 720]);
  const { currentTime } = video();
  expect(video().paused).toBe(false);
  // A video can be unpaused and still stand still, so the time has to move as well.
  await expect.poll(() => video().currentTime, { timeout: 5000 }).not.toBe(currentTime);
  // Encoding at this size takes a busy computer half a minute.
}, 180_000);

test('a still of a filter with trails waits for them once the matte has settled', async () => {
  const waits: unknown[] = [];
  let isSlow = false;
  const engine = new FakeEngine({
    requirements: async () => ({ matte: true, hair: false }),
    waitForFrame: async (options) => {
      // The session's own look at the engine comes at any time.
      if (options?.timeoutMs !== 0) waits.push([options?.frames, video().paused]);
      // Only the wait for trails fails: it asks for the settling pictures plus one, here 9 + 1 =
      // 10.
      return isSlow && options?.frames === 10
        ? { ok: false, error: 'too slow' }
        : { ok: true, paintedFrames: 1 };
    },
  });
  const { createNewProject, updateManifest } = useProjectStore.getState();
  createNewProject('Trails');
  updateManifest({ metadata: { temporalEffectsRequired: true, frameDelayCount: 9 } });
  await play(engine);
  // Drops the waits from starting the preview.
  waits.length = 0;
  const still = { durationSeconds: 0, posterTimeSeconds: 1 };
  expect(await capture(still)).toMatchObject({ hasShortTrails: false });
  isSlow = true;
  // Trails that run out of time don't fail the capture; the poster is taken all the same and
  // marked.
  expect(await capture(still)).toMatchObject({ hasShortTrails: true });
  useProjectStore.getState().clearProject();
  // The matte settles on a paused video, trails need it playing, and the poster comes after
  // seeking back, paused again.
  const [settling, playing, poster] = [
    [12, true],
    [10, false],
    [undefined, true],
  ];
  expect(waits.slice(-3)).toEqual([settling, playing, poster]);
});

test('a matte settles after the filter has started anew, and before the recording', async () => {
  const engine = new FakeEngine({
    requirements: async () => ({ matte: true, hair: false }),
    waitForFrame: async (options) => {
      // Among these waits, `minWaitMs` marks the one for the matte.
      if (options?.minWaitMs) engine.log.push('settle');
      return { ok: true, paintedFrames: 1 };
    },
  });
  await play(engine);
  await capture({ durationSeconds: 1, posterTimeSeconds: 0.5 });
  // The last entries count, because starting the preview may have logged both before. Without any
  // 'settle' the index is -1 and the test fails.
  expect(engine.log.lastIndexOf('settle')).toBeGreaterThan(engine.log.lastIndexOf('loadPackage'));
});

test('a failed capture brings size, source and playback back', async () => {
  const engine = new FakeEngine({
    requirements: async () => ({ matte: true, hair: false }),
    // Only the black frames that settle the matte take their time.
    waitForFrame: async (options) =>
      options?.minWaitMs ? { ok: false, error: 'no frame' } : { ok: true, paintedFrames: 1 },
  });
  await play(engine);
  const source = engine.loop?.source;
  // High quality changes the size first, so the failure comes when there is a size to bring back.
  const failing = capture({ durationSeconds: 0, posterTimeSeconds: 1, quality: 'high' });
  await expect(failing).rejects.toThrow('no frame');
  expect(engine.loop?.source).toBe(source);
  expect([canvas.width, canvas.height]).toEqual([720, 1280]);
  expect(video().paused).toBe(false);
});

test('a stop ends the capture and nothing starts the loop again', async () => {
  const engine = new FakeEngine();
  await play(engine);
  const recording = capture({ durationSeconds: 5, posterTimeSeconds: 1 });
  setTimeout(() => usePreviewSource.getState().setPlaying(false), 300);
  const refusal = 'Start the engine preview before generating preview files.';
  await expect(recording).rejects.toThrow(refusal);
  // After an abort the capture must skip its restoring steps, which would otherwise start the
  // engine again.
  expect(engine.loop).toBeNull();
  await expect(capture({ durationSeconds: 0, posterTimeSeconds: 0 })).rejects.toThrow(refusal);
});

test('a stopped capture leaves no loop behind, even when the next start fails', async () => {
  const waits: ((result: { ok: false; error: string }) => void)[] = [];
  const engine = new FakeEngine({
    requirements: async () => ({ matte: true, hair: false }),
    // Waits for the matte hang until the test settles them by hand; other waits succeed at once.
    waitForFrame: (options) =>
      options?.minWaitMs
        ? new Promise((resolve) => waits.push(resolve))
        : Promise.resolve({ ok: true, paintedFrames: 1 }),
  });
  await play(engine);
  const poster = capture({ durationSeconds: 0, posterTimeSeconds: 1 });
  // The rejection may come before the expectation below is attached, and would then count as
  // unhandled.
  poster.catch(() => {});
  // One held wait means that the capture is in the middle of settling the matte.
  await expect.poll(() => waits.length).toBe(1);
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new Error('no camera'));
  usePreviewSource.getState().chooseCamera();
  await expect.poll(() => engine.loop).toBeNull();
  usePreviewSource.getState().setPlaying(true);
  await expect.poll(() => navigator.mediaDevices.getUserMedia).toHaveBeenCalled();
  // Gives the failed start time to finish before the old capture goes on.
  await new Promise((resolve) => setTimeout(resolve, 50));
  // `capturePreview` answers a failed settling with `driver.stop` and `driver.start`. With the
  // preview stopped, that must not leave a loop running.
  waits[0]?.({ ok: false, error: 'preview loop changed while waiting for a frame' });
  await expect(poster).rejects.toThrow();
  await expect.poll(() => engine.loop).toBeNull();
});
