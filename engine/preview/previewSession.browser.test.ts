/*
 * Drives a PreviewSession in a real browser page, with a fake engine, camera and model files
 * behind it. The tests act through the stores, as the controls would, and then look at three
 * places: the session's view, the engine registry and what the fake engine recorded. Phases change
 * in microtasks and queued turns, so nearly every step has to be awaited before the next one. The
 * session, its canvas and the camera tracks are shared variables that are set anew for each test,
 * and the cleanup after each one checks that no run and no live camera is left over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useProjectStore } from '../../document/store/projectStore';
import { defaultBeautyState } from '../../face/beauty/beautyState';
import { usePreviewSource } from '../previewSource';
import { FakeEngine } from '../testing/fakeEngine';
import { useEnginePreview } from '../useEnginePreview';
import { type BuildPackage, PreviewSession } from './previewSession';

const encode = (text: string) => new TextEncoder().encode(text);
const pack = (text: string) => new Blob([text]);
const registry = useEnginePreview.getState;
const source = usePreviewSource.getState;
/**
 * Taken on import, before a test has changed anything, so that each test can start from it.
 */
const initialSource = source();

/**
 * Higher than wide, 640 against 480, which is what makes the session ask for the portrait hair
 * model.
 */
const portraitPicture = '<svg xmlns="http://www.w3.org/2000/svg" width="480" height="640"/>';

let canvas: HTMLCanvasElement;
let session: PreviewSession;
let closeSession: (() => void) | undefined;
let cameraTracks: MediaStreamTrack[];

const phase = () => session.view.getState().phase;
/**
 * Looks again every 5 ms for up to 20 seconds, because a change passes through microtasks and the
 * engine's queue before it can be seen.
 */
const eventually = <Value>(look: () => Value) =>
  expect.poll(look, { interval: 5, timeout: 20_000 });
const reaches = (name: string) => eventually(phase).toBe(name);
const modified = () => useProjectStore.getState().project?.modified;

function newCamera(): MediaStream {
  const [width, height] = [640, 480];
  const picture = Object.assign(document.createElement('canvas'), { width, height });
  const context = picture.getContext('2d');
  const stream = picture.captureStream(30);
  const tracks = stream.getTracks();
  // Every track handed out is kept, so that the cleanup can tell whether the session let go of it.
  cameraTracks.push(...tracks);
  // A canvas stream gives a new frame only when the canvas is painted, so this goes on painting
  // until all tracks have been stopped.
  const paint = () => {
    context?.fillRect(0, 0, width, height);
    if (tracks.some((track) => track.readyState === 'live')) requestAnimationFrame(paint);
  };
  paint();
  return stream;
}

async function openSession(
  engine: FakeEngine,
  buildPackage: BuildPackage = async () => pack('filter'),
) {
  // Comes before the session opens, because opening asks for the bridge at once and settles on
  // idle or absent by its answer.
  engine.install();
  canvas = document.createElement('canvas');
  document.body.append(canvas);
  session = new PreviewSession(buildPackage);
  session.canvas = canvas;
  closeSession = session.open();
  await reaches('idle');
  return engine;
}

/** Changes the project as an edit does, one tick of the clock later. */
async function edit() {
  const before = modified();
  // The session knows an edit only by a changed modification value. Two changes within one tick
  // could carry the same value, so this repeats until it differs.
  while (modified() === before) {
    await new Promise((resolve) => setTimeout(resolve, 2));
    const { project, updateManifest } = useProjectStore.getState();
    updateManifest({ ...project!.manifest, description: `${performance.now()}` });
  }
}

beforeEach(() => {
  cameraTracks = [];
  // The second argument replaces the whole state; a merge would keep what an earlier test had
  // added.
  usePreviewSource.setState(initialSource, true);
  useProjectStore.getState().createNewProject('Hat');
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async () => newCamera());
  // The engine's models are not part of the checkout: each file holds its own name.
  vi.spyOn(window, 'fetch').mockImplementation(async (address) => {
    // An address that ends in /kelvra_face_mesh.kmdl gives kelvra_face_mesh; an address of another
    // kind gives an empty body.
    const [name] = /[^/]+(?=\.kmdl)/.exec(String(address)) ?? [''];
    return new Response(name);
  });
});

afterEach(async () => {
  closeSession?.();
  canvas.remove();
  // Later files share it.
  localStorage.clear();
  vi.restoreAllMocks();
  // Closing unregisters everything in the same call, so this needs no polling.
  expect(registry()).toMatchObject({ running: false, start: null, stop: null, capture: null });
  // A camera that arrives after its start was aborted is stopped only on arrival, hence the wait.
  // With no tracks at all this holds at once.
  await eventually(() => cameraTracks.every((track) => track.readyState === 'ended')).toBe(true);
});

test('a new run shows nothing before its own first picture', async () => {
  let paint = () => {};
  const waitForFrame = () =>
    new Promise<{ ok: true; paintedFrames: number }>((resolve) => {
      // Each call puts its own resolver here, so paint answers the latest wait only.
      paint = () => resolve({ ok: true, paintedFrames: 1 });
    });
  await openSession(new FakeEngine({ waitForFrame }));
  const hasPicture = () => session.view.getState().hasPicture;
  // The second round shows that ending a run takes its picture back.
  for (const _run of ['first', 'second']) {
    source().setPlaying(true);
    await reaches('running');
    expect(hasPicture()).toBe(false);
    // The phase turns to running before the engine's loop starts and the session waits for a
    // frame. Painting on each look reaches that wait whenever it begins.
    await eventually(() => {
      paint();
      return hasPicture();
    }).toBe(true);
    source().setPlaying(false);
    await reaches('idle');
  }
});

test('follows the wish to play and the target aspect', async () => {
  const engine = await openSession(new FakeEngine());
  source().setPlaying(true);
  await reaches('running');
  await eventually(() => engine.loop).not.toBeNull();
  expect(registry().running).toBe(true);
  // The camera's 640 by 480 keeps its 4:3 shape and is scaled by 1.5.
  expect(registry().renderSize).toEqual({ width: 960, height: 720 });

  engine.log.length = 0;
  source().setTargetAspect('9:16');
  await eventually(() => engine.log).toContain('startLoop 720x1280');
  // A restart queues two starts: one by itself, and one through the phase change to idle. The
  // later one finds the phase at starting and returns, so the loop starts once.
  expect(engine.log.filter((call) => call.startsWith('startLoop'))).toHaveLength(1);

  source().chooseBundled('sample-video');
  await reaches('idle');
  await eventually(() => engine.loop).toBeNull();
});

test('a stop while the camera or the engine is awaited leaves nothing running', async () => {
  let giveCamera = (_: MediaStream) => {};
  vi.mocked(navigator.mediaDevices.getUserMedia).mockImplementationOnce(
    () => new Promise((resolve) => (giveCamera = resolve)),
  );
  let givePackage = () => {};
  const buildPackage = vi.fn(async () => pack('filter'));
  const engine = await openSession(new FakeEngine(), buildPackage);

  source().setPlaying(true);
  await reaches('starting');
  source().setPlaying(false);
  await reaches('idle');
  // Nobody waits for this camera any more, so it must be stopped as it arrives.
  giveCamera(newCamera());
  await eventually(() => cameraTracks.map((track) => track.readyState)).toEqual(['ended']);

  buildPackage.mockImplementationOnce(
    () => new Promise((resolve) => (givePackage = () => resolve(pack('late')))),
  );
  source().setPlaying(true);
  // One call, because the first start ended while it waited for the camera and never came to
  // packaging.
  await eventually(() => buildPackage.mock.calls.length).toBe(1);
  source().setPlaying(false);
  await reaches('idle');
  // The next start doesn't wait for what the one before was waiting for.
  source().setPlaying(true);
  await reaches('running');
  // Answers the build of the aborted start. Its text must not reach the engine, which already has
  // the package of the next start.
  givePackage();
  await eventually(() => engine.loop).not.toBeNull();
  expect(engine.packageText).toBe('filter');
  expect(session.view.getState().error).toBe('');
});

test('a failed start says why, and stays so until the author acts', async () => {
  vi.mocked(navigator.mediaDevices.getUserMedia).mockRejectedValue(
    new DOMException('Requested device not found', 'NotFoundError'),
  );
  await openSession(new FakeEngine());
  source().setPlaying(true);
  await reaches('error');
  expect(session.view.getState().error).toMatch(/^No camera was found/);
  // Leaves time for an unwanted second try, which the call count would show.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(navigator.mediaDevices.getUserMedia).toHaveBeenCalledTimes(1);
  source().chooseBundled('sample-image');
  await reaches('idle');
  expect(session.view.getState().error).toBe('');

  source().importMedia('video', 'torn.mp4', 'video/mp4', encode('no video'));
  source().setPlaying(true);
  await reaches('error');
  expect(session.view.getState().error).toMatch(/^“torn.mp4” can’t be played/);
});

test('a source that is chosen and played anew after a failed start is tried again', async () => {
  const buildPackage = vi.fn(async () => pack('filter'));
  buildPackage.mockRejectedValueOnce(new Error('Broken.'));
  await openSession(new FakeEngine(), buildPackage);
  source().chooseBundled('sample-image');
  source().setPlaying(true);
  await reaches('error');
  // The source is the same as before, so only the wish to play, going from off to on, makes the
  // session leave its error and start again.
  source().chooseBundled('sample-image');
  source().setPlaying(true);
  await reaches('running');
});

test('a failed start and a closed panel free the engine that comes with the program, a restart keeps it', async () => {
  const shutdown = vi.fn(async () => ({ ok: true }) as const);
  const init = async () => ({ ok: true, glRenderer: 'Fake', isPreviewEngine: true }) as const;
  const buildPackage = vi.fn(async () => pack('filter'));
  buildPackage.mockRejectedValueOnce(new Error('Broken.'));
  await openSession(new FakeEngine({ init, shutdown }), buildPackage);
  source().chooseBundled('sample-image');
  source().setPlaying(true);
  await reaches('error');
  // No run came before this start, so its failure also drops the driver, and the next start makes
  // a new one.
  await eventually(() => shutdown.mock.calls.length).toBe(1);
  source().setPlaying(false);
  await reaches('idle');
  source().setPlaying(true);
  await reaches('running');
  shutdown.mockClear();
  source().setTargetAspect('1:1');
  await eventually(() => registry().renderSize).toEqual({ width: 720, height: 720 });
  await reaches('running');
  // The stop within a restart asks for a release too, but that waits a moment, finds the new run
  // and leaves the engine alone.
  expect(shutdown).not.toHaveBeenCalled();
  closeSession?.();
  await eventually(() => shutdown.mock.calls.length).toBe(1);
});

test('an unplugged camera ends the run and says so', async () => {
  const engine = await openSession(new FakeEngine());
  source().setPlaying(true);
  await eventually(() => engine.loop).not.toBeNull();
  // Stopping a track from a script fires no ended event, so the unplugging has to be dispatched.
  for (const track of cameraTracks) track.dispatchEvent(new Event('ended'));
  // The phase passes through error first. Playing is then switched off, which leads to a stop;
  // that sets idle and leaves the message in place.
  await reaches('idle');
  expect(session.view.getState().error).toMatch(/^The camera was disconnected/);
  expect([source().playing, registry().running]).toEqual([false, false]);
});

test('overlapping rebuilds run one at a time, with the newest filter last', async () => {
  // Every build but the first waits here until the test answers it.
  const answers: ((text: string) => void)[] = [];
  const engine = await openSession(
    new FakeEngine(),
    vi
      .fn(() => new Promise<Blob>((resolve) => answers.push((text) => resolve(pack(text)))))
      .mockImplementationOnce(async () => pack('first')),
  );
  source().setPlaying(true);
  await reaches('running');
  await eventually(() => engine.loop).not.toBeNull();

  engine.log.length = 0;
  const slow = registry().reload?.();
  await eventually(() => answers.length).toBe(1);
  // Joins the rebuild under way and asks it for one more pass, so both promises settle together.
  const quick = registry().reload?.();
  answers[0]?.('older');
  await eventually(() => answers.length).toBe(2);
  expect(engine.isPaused).toBe(true);
  answers[1]?.('newer');
  await Promise.all([slow, quick]);
  expect(engine.packageText).toBe('newer');
  // One pause spans both passes, and the newer package is loaded only after the older one has its
  // chain.
  expect(engine.log).toEqual([
    'setPaused true',
    'loadPackage',
    'buildChain 960 720',
    'loadPackage',
    'buildChain 960 720',
    'setPaused false',
  ]);

  // This build is never answered. Stopping the run must end the wait, settle the promise without
  // an error and let the engine go on.
  const failing = registry().reload?.();
  await eventually(() => answers.length).toBe(3);
  source().setPlaying(false);
  await failing;
  expect(engine.isPaused).toBe(false);
});

test('an edit made while the preview starts is shown once it runs', async () => {
  let isStarting = true;
  const engine = await openSession(new FakeEngine(), async () => {
    // Read before the edit, so the first package is out of date by the time the preview runs.
    const text = `${modified()}`;
    if (isStarting) await edit();
    // Without this each rebuild would make another edit, and the package would never catch up.
    isStarting = false;
    return pack(text);
  });
  source().setPlaying(true);
  await eventually(() => engine.packageText).toBe(`${modified()}`);
});

test('the engine gets the models of the last choice, and the hair model of a portrait source', async () => {
  const engine = await openSession(new FakeEngine());
  // The first entry is left out, so below index 1 is the mesh model and index 4 the hair model.
  const models = () => engine.loadedModels.slice(1).map((name) => name.replace('kelvra_', ''));
  const portraitHair = 'hair_matte_portrait';
  source().importMedia('image', 'face.svg', 'image/svg+xml', encode(portraitPicture));
  source().setPlaying(true);
  await eventually(models).toEqual([
    'face_locate',
    'face_mesh',
    'face_expression',
    'face_matte',
    portraitHair,
  ]);
  await reaches('running');

  // Each change takes a turn in the engine's queue and reads the chosen set only then, so the last
  // choice wins.
  source().setModelSet('tovrik-new');
  source().setModelSet('current');
  source().setModelSet('tovrik-new');
  await eventually(models).toEqual([
    'face_locate_new',
    'face_mesh_new',
    'face_expression',
    'face_matte_new',
    portraitHair,
  ]);

  vi.spyOn(console, 'warn').mockReturnValue();
  // One failed fetch among the quick changes must leave neither a gap in the models nor an error
  // at the end.
  vi.mocked(window.fetch).mockRejectedValueOnce(new Error('gone'));
  source().setModelSet('current');
  source().setModelSet('tovrik-new');
  source().setModelSet('current');
  await eventually(models).toContain('face_locate');
  await eventually(models).toContain(portraitHair);
  expect(session.view.getState().error).toBe('');

  source().setMeshQuality('full');
  // A new mesh quality alone loads nothing in a running preview; it takes effect with the next
  // start.
  registry().stop?.();
  queueMicrotask(() => registry().start?.());
  await eventually(() => models()[1]).toBe('face_mesh_full');
  await eventually(() => models()[4]).toBe(portraitHair);
});

test('another source chosen and played at once takes over', async () => {
  const engine = await openSession(new FakeEngine());
  source().setPlaying(true);
  await reaches('running');
  // Both changes happen before the session looks, so it sees a wish to play with another source.
  // It stops the old run, and the idle phase then starts the new one.
  source().chooseBundled('sample-video');
  source().setPlaying(true);
  // The camera's element has a stream but no src attribute, so this finds only the sample. Waiting
  // for its id keeps the next comparison from matching two undefined values.
  await eventually(() => document.querySelector('video[src]')?.id).toBeTruthy();
  await eventually(() => engine.loop?.source).toBe(document.querySelector('video[src]')?.id);
  expect(cameraTracks[0]?.readyState).toBe('ended');
});

test('a rebuild brings the beauty settings of the project, also after an undo', async () => {
  const smoothing: unknown[] = [];
  await openSession(
    new FakeEngine({
      applyBeauty: async (ops) => {
        smoothing.push(ops?.[0]);
        return { ok: true };
      },
    }),
  );
  source().setPlaying(true);
  await reaches('running');
  const state = defaultBeautyState();
  // Given to the engine without changing the project, so the rebuild has to bring smoothing back
  // from 1 to the project's 0.
  registry().applyBeauty?.({ ...state, skin: { ...state.skin, smoothing: 1 } });
  await registry().reload?.();
  expect(smoothing).toEqual([1, 0].map((v) => ({ t: 'skin_smoothing', v })));
});

test('what a game reported goes with its script, not with any other edit', async () => {
  const news = [{ event: 'scriptStopped', sequence: 1 }];
  const engine = new FakeEngine({
    gameReady: async () => ({ ok: true, ready: true }),
    // The first poll takes the event out of the list and later ones get nothing, so an event that
    // is still shown was kept by the session.
    gameDrainEvents: async () => ({ ok: true, events: news.splice(0) }),
  });
  await openSession(engine);
  source().setPlaying(true);
  const events = () => session.view.getState().gameEvents;
  await eventually(events).toHaveLength(1);
  await edit();
  await registry().reload?.();
  expect(events()).toHaveLength(1);
  // The game script goes from none to this text, which is what empties the list at the next
  // rebuild.
  useProjectStore.getState().addAsset({
    id: 'script',
    type: 'script',
    name: 'main.lua',
    originalPath: 'scripts/main.lua',
    data: encode('function onTap() end'),
    metadata: {},
  });
  await registry().reload?.();
  expect(events()).toEqual([]);
});

test('a capture shows the edit made just before it', async () => {
  const waits: unknown[] = [];
  const waitForFrame: FakeEngine['bridge']['waitForFrame'] = async (options) => {
    // The session's own look at the engine comes at any time.
    if (options?.timeoutMs !== 0) waits.push(options?.next);
    return { ok: true, paintedFrames: 1 };
  };
  const fake = new FakeEngine({ waitForFrame });
  const engine = await openSession(fake, async () => pack(`${modified()}`));
  source().setPlaying(true);
  await reaches('running');
  await edit();
  // No rebuild was asked for after the edit; the capture notices the changed project and rebuilds
  // first.
  await registry().capture?.({ durationSeconds: 0, posterTimeSeconds: 0 });
  expect(engine.packageText).toBe(`${modified()}`);
  // The picture on the canvas may still be the one before the edit.
  expect(waits.at(-1)).toBe(true);
});

test('an engine that stops drawing says why until it goes on', async () => {
  let failure = '';
  const waitForFrame = async () =>
    failure ? ({ ok: false, error: failure } as const) : ({ ok: true, paintedFrames: 1 } as const);
  await openSession(new FakeEngine({ waitForFrame }));
  source().setPlaying(true);
  await reaches('running');
  const error = () => session.view.getState().error;
  // The watch over the drawing begins only after the first wait for a frame has ended.
  await eventually(() => session.view.getState().hasPicture).toBe(true);
  failure = 'the face tracker stopped';
  await eventually(error).toMatch(/^Nothing is drawn: the face tracker stopped\./);
  failure = '';
  await eventually(error).toBe('');

  failure = 'again';
  await eventually(error).toMatch(/again/);
  registry().stop?.();
  // Stopping keeps the message; opening another project clears it, since it was about the filter
  // before.
  expect(error()).toMatch(/again/);
  useProjectStore.getState().createNewProject('Next');
  expect(error()).toBe('');
});

test('missing models are named and the preview runs on', async () => {
  vi.mocked(window.fetch).mockResolvedValue(new Response(null, { status: 404 }));
  vi.spyOn(console, 'warn').mockReturnValue();
  await openSession(new FakeEngine());
  source().setPlaying(true);
  await reaches('running');
  // The message is set before the phase turns to running, so it can be read at once.
  expect(session.view.getState().error).toMatch(
    /^Face models missing or failed to load: kelvra_face_locate, .*kelvra_hair_matte\. /,
  );
});
