/*
 * Runs the whole bridge in a browser with an engine that passes pictures through unchanged, so the
 * colours on the canvas show how a frame was cropped, mirrored or letterboxed. prepare builds a
 * bridge on a made-up runtime and host, loads a package and builds the chain. The tests then add a
 * source and a screen canvas, which startLoop finds by their ids, and use waitForFrame to learn
 * when a frame has arrived or why none did.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import { encryptKelvraPackage } from '../../document/package/kelvraCodec';
import { createEngineBridge } from './engineBridge';
import type { EngineLibrary, GpuFrameFunctions } from './engineLibrary';
import type { EngineLoopOptions, KelvraNative } from './kelvraNative';
import { createPassThroughEngine, passThroughName } from './testEngine/passThroughEngine';
import type { WindowFunctions } from './windowFunctions';

const [red, green, blue, white, black] = ['ff0000', '00ff00', '0000ff', 'ffffff', '000000'];
const frame = { width: 40, height: 80 };

/**
 * Shared with the clean-up after each test, so a test has to call prepare before anything else.
 */
let native: KelvraNative;
beforeAll(() => {
  vi.stubGlobal('__KELVRA_PACKAGE_KEY__', '0123456789abcdef0123456789abcdef');
});
afterEach(async () => {
  // The loop ends while its elements are still in the page.
  await native.stopLoop();
  document.body.replaceChildren();
});

function addCanvas(id: string, width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { id, width, height });
  document.body.append(canvas);
  return canvas;
}

/** Red and green above, blue and white below. */
function addSource(width = 80, height = 80): HTMLCanvasElement {
  const source = addCanvas('source', width, height);
  const context = source.getContext('2d')!;
  // The index gives the place: the remainder by 2 is the column, and the first two are the upper
  // row. On 80x80, blue at index 2 starts at (0, 40).
  [red, green, blue, white].forEach((colour, at) => {
    context.fillStyle = `#${colour}`;
    const [x, y] = [(at % 2) * (width / 2), at < 2 ? 0 : height / 2];
    context.fillRect(x, y, width / 2, height / 2);
  });
  return source;
}

/**
 * What a test may vary: parts of the engine, the KELVRA_PRESENT setting, and the functions that
 * steer windows.
 */
interface Stage {
  readonly change?: (engine: EngineLibrary) => EngineLibrary;
  readonly present?: string;
  readonly windows?: WindowFunctions;
}

async function prepare({ change = (it) => it, present, windows }: Stage = {}): Promise<void> {
  native = createEngineBridge(
    {
      platform: 'test',
      arch: 'test',
      pid: 1,
      versions: {},
      // Other settings read as undefined, as does this one unless the test gives a value.
      setting: (name) => (name === 'KELVRA_PRESENT' ? present : undefined),
      loadEngine: () => change(createPassThroughEngine()),
      loadWindowFunctions: () => windows ?? null,
      readMemory: () => null,
      openLog: () => () => undefined,
    },
    {
      // The handle is eight bytes, lowest first: 1 in the low half and 2 in the high half. Other
      // channels get the main window's bounds, at (100, 50) with a scale of 2.
      invoke: async (channel) =>
        channel === 'window:nativeHandle'
          ? { result: new Uint8Array([1, 0, 0, 0, 2, 0, 0, 0]) }
          : { result: { x: 100, y: 50, width: 9, height: 9, scaleFactor: 2 } },
    },
  );
  const contents = { manifest: defaultManifest, assets: new Map() };
  expect(await native.init()).toEqual({ ok: true, glRenderer: passThroughName });
  expect(await native.loadPackage(new Blob([await encryptKelvraPackage(contents)]))).toEqual({
    ok: true,
  });
  const built = await native.buildChain(frame.width, frame.height);
  expect(built).toEqual({ ok: true, outW: frame.width, outH: frame.height });
}

/**
 * The test's own options come last, so they replace the defaults.
 */
const start = (options: Partial<EngineLoopOptions> = {}) =>
  native.startLoop({
    videoId: 'source',
    canvasId: 'screen',
    ...frame,
    mirror: false,
    infer: true,
    ...options,
  });

/** The colours near the corners of the middle of the canvas, row by row. */
function colours(canvas: HTMLCanvasElement, places: readonly (readonly [number, number])[]) {
  // Copied to a 2D canvas first, because a canvas that has given a WebGL2 context can't give the
  // 2D one that reading pixels needs.
  const copy = document.createElement('canvas');
  Object.assign(copy, { width: canvas.width, height: canvas.height });
  const context = copy.getContext('2d')!;
  context.drawImage(canvas, 0, 0);
  return places.map(([x, y]) =>
    [...context.getImageData(x, y, 1, 1).data.slice(0, 3)]
      .map((value) => value.toString(16).padStart(2, '0'))
      .join(''),
  );
}

/**
 * Points near the corners of a 40x80 canvas. An 80x80 source that covers it loses 20 pixels on
 * either side, so its colours still meet at x = 20 and y = 40.
 */
const corners = [
  [5, 5],
  [34, 5],
  [5, 74],
  [34, 74],
] as const;
/**
 * Makes the bridge fall back to the 2D canvas route.
 */
const withoutGpu = (engine: EngineLibrary): EngineLibrary => ({ ...engine, gpuFrames: null });

test.each([
  ['gpu', (engine: EngineLibrary) => engine],
  ['canvas2d', withoutGpu],
])('the %s route brings the source to the canvas', async (path, change) => {
  await prepare({ change });
  addSource();
  const screen = addCanvas('screen', 1, 1);
  // 40.7 is cut to 40, so the answer equals the plain frame size.
  expect(await start({ width: 40.7 })).toEqual({ ok: true, ...frame, path });
  expect(await native.waitForFrame({ ...frame, next: true, frames: 2 })).toMatchObject({
    ok: true,
  });
  expect(colours(screen, corners)).toEqual([red, green, blue, white]);

  // Started anew on the same canvas.
  await start({ mirror: true, fit: 'contain' });
  await native.waitForFrame();
  // Fitted inside 40x80, the square source shrinks to 40x40, with black bars of 20 above and
  // below. Mirroring puts green on the left of red.
  const letterboxed = [
    [20, 5],
    [5, 25],
    [34, 25],
    [5, 55],
    [34, 55],
    [20, 74],
  ] as const;
  expect(colours(screen, letterboxed)).toEqual([black, green, red, white, blue, black]);
});

test('a wide picture is cropped, an output of another size stretched', async () => {
  await prepare();
  addSource(320, 80);
  const screen = addCanvas('screen', 1, 1);
  // Half of 40x80 is rendered, 20x40, and then stretched over the canvas.
  await native.setRenderScale(0.5);
  await start();
  await native.waitForFrame({ next: true, frames: 2 });
  expect(colours(screen, corners)).toEqual([red, green, blue, white]);
  // fps stays 0 until the first statistics window closes, about half a second after the start.
  await vi.waitFor(async () => expect((await native.getStats()).fps).toBeGreaterThan(0));
  expect((await native.getStats()).native).toMatchObject({
    framebufferWidth: 20,
    passBreakdown: [{ label: 'copy', w: 20, h: 40 }],
  });
});

test('waiting for a frame fails for a stated reason', async () => {
  await prepare();
  expect(await native.waitForFrame()).toMatchObject({ error: 'preview loop is not running' });
  expect(await start()).toMatchObject({ error: 'elements not found (source/screen)' });
  addSource();
  addCanvas('screen', 1, 1);
  // Set before the start, so the new loop is paused from its first tick and paints nothing.
  await native.setPaused(true);
  await start();
  // A size that is only half given counts the other half as 0.
  expect(await native.waitForFrame({ width: 720 })).toMatchObject({
    error: 'preview loop is 40x80, expected 720x0',
  });
  const begun = performance.now();
  // A timeout of 1 ms is raised to 250 ms, as the message shows; the check below leaves a
  // millisecond for timer rounding.
  expect(await native.waitForFrame({ timeoutMs: 1 })).toMatchObject({
    error: 'preview did not paint a 40x80 frame within 250ms',
  });
  expect(performance.now() - begun).toBeGreaterThan(249);
  // Deliberately not awaited: the second start has to replace the loop while this wait is pending.
  const waiting = native.waitForFrame();
  await start();
  expect(await waiting).toMatchObject({ error: 'preview loop changed while waiting for a frame' });
  await native.setPaused(false);
  expect(await native.waitForFrame()).toMatchObject({ ok: true });
});

test('behind an editor over the page only recordings go on', async () => {
  await prepare();
  addSource();
  const screen = addCanvas('screen', 1, 1);
  await start();
  expect(await native.waitForFrame()).toMatchObject({ ok: true });
  const editor = document.createElement('div');
  editor.toggleAttribute('data-covers-page');
  document.body.append(editor);
  // The screen lies outside the element that covers the page, so the loop paints no further frame.
  // Asking for the next one matters, as a frame painted earlier would satisfy a plain wait.
  expect(await native.waitForFrame({ next: true, timeoutMs: 250 })).toMatchObject({ ok: false });
  await native.setCapturing(true);
  expect(await native.waitForFrame({ next: true })).toMatchObject({ ok: true });
  await native.setCapturing(false);
  // Its own preview is in view.
  editor.append(screen);
  expect(await native.waitForFrame({ next: true })).toMatchObject({ ok: true });
});

test('a failed render holds the loop until the chain is built again', async () => {
  // Read at each render, so the engine can be mended in the middle of the test.
  let isBroken = true;
  const change = (engine: EngineLibrary): EngineLibrary => ({
    ...engine,
    core: { ...engine.core, kelvra_last_error: () => 'shader 3 failed' },
    gpuFrames: engine.gpuFrames && {
      ...engine.gpuFrames,
      // 0 reports a failed render; the wait then fails with the text of kelvra_last_error.
      kelvra_render_texture_frame: () => (isBroken ? 0 : 1),
    },
  });
  await prepare({ change });
  addSource();
  const screen = addCanvas('screen', 1, 1);
  await start();
  expect(await native.waitForFrame()).toEqual({ ok: false, error: 'shader 3 failed' });
  expect(colours(screen, [[5, 5]])).toEqual([black]);
  isBroken = false;
  // The engine works again, but the loop keeps its error until buildChain clears it.
  expect(await native.waitForFrame()).toMatchObject({ ok: false });
  await native.buildChain(frame.width, frame.height);
  expect(await native.waitForFrame()).toMatchObject({ ok: true });
  // A loop that outlives its engine leaves it alone.
  await native.shutdown();
  // The loop still exists after shutdown, so the wait times out instead of reporting that no loop
  // is running.
  expect(await native.waitForFrame({ next: true, timeoutMs: 1 })).toMatchObject({
    error: expect.stringContaining('did not paint'),
  });
});

test('a lost graphics context is an error, not a black picture', async () => {
  await prepare();
  addSource();
  const screen = addCanvas('screen', 1, 1);
  await start();
  expect(await native.waitForFrame()).toMatchObject({ ok: true });
  // Asking again for the same kind of context returns the one the route draws with, so this takes
  // away the loop's own context.
  screen.getContext('webgl2')!.getExtension('WEBGL_lose_context')!.loseContext();
  expect(await native.waitForFrame({ next: true, frames: 2 })).toEqual({
    ok: false,
    error: 'the graphics driver has stopped',
  });
});

test('the engine’s own window follows the canvas and makes way for dialogs', async () => {
  // Window and engine calls go into one list, so their order relative to each other can be checked
  // at the end.
  const calls: unknown[][] = [];
  const record =
    <Result>(name: string, result: Result) =>
    (...args: unknown[]) => {
      calls.push([name, ...args]);
      return result;
    };
  const named = (name: string) => calls.filter(([it]) => it === name);
  // A handle other than 0 means that the window was created; `create` would otherwise give up.
  const windows: WindowFunctions = {
    CreateWindowExW: record('create', 77n),
    SetWindowPos: record('move', 1),
    ShowWindow: record('show', 1),
    DestroyWindow: record('destroy', 1),
  };
  const presenting: Partial<GpuFrameFunctions> = {
    kelvra_present_attach: record('attach', 1),
    kelvra_present_resize: record('resize', undefined),
    kelvra_present_detach: record('detach', undefined),
  };
  const change = (engine: EngineLibrary): EngineLibrary => ({
    ...engine,
    gpuFrames: engine.gpuFrames && { ...engine.gpuFrames, ...presenting },
  });
  await prepare({ change, windows, present: 'window' });
  addSource();
  const screen = addCanvas('screen', 1, 1);
  // A fixed place makes the expected screen coordinates independent of the page's layout.
  screen.style.cssText = 'position: fixed; left: 10px; top: 20px';
  await start();
  // The window is created after startLoop has answered, so its arrival has to be awaited.
  await vi.waitFor(() => expect(named('attach')).toEqual([['attach', 77n, 80, 160]]));
  const owner = 0x2_0000_0001n;
  // Bounds plus canvas place, times the scale: (100 + 10) * 2 = 220 and (50 + 20) * 2 = 140. The
  // 40x80 canvas becomes 80x160.
  const place = [220, 140, 80, 160];
  // Entry 0 is the recorded name and 1 to 4 are styles, class and title; then come the rectangle
  // and the owner.
  expect(named('create')[0]?.slice(5, 10)).toEqual([...place, owner]);
  await native.waitForFrame({ next: true, frames: 3 });

  // The height follows the canvas's ratio of 40 to 80, so 50 wide makes it 100 high, or 100x200
  // physical pixels.
  screen.style.width = '50px';
  await native.waitForFrame({ next: true, frames: 2 });
  expect(named('move').at(-1)?.slice(1, 7)).toEqual([77n, 0n, 220, 140, 100, 200]);
  // One entry in total: frames on which the rectangle hasn't changed resize nothing.
  expect(named('resize')).toEqual([['resize', 100, 200]]);

  const dialog = document.createElement('div');
  dialog.toggleAttribute('data-kelvra-overlay');
  document.body.append(dialog);
  // The last value is the show command: 0 hides the window, and 5 below shows it again.
  await vi.waitFor(() => expect(named('show')).toEqual([['show', 77n, 0]]));
  expect(await native.waitForFrame({ next: true, timeoutMs: 250 })).toMatchObject({ ok: false });

  // A recording made from a dialog still needs its frames on the canvas.
  const context = (document.getElementById('source') as HTMLCanvasElement).getContext('2d')!;
  // Painting the source blue all over tells the recorded frames from those of the four colours.
  context.fillStyle = `#${blue}`;
  context.fillRect(0, 0, 80, 80);
  await native.setCapturing(true);
  await native.waitForFrame({ next: true, frames: 3 });
  expect(colours(screen, corners)).toEqual([blue, blue, blue, blue]);
  await native.setCapturing(false);

  dialog.remove();
  await vi.waitFor(() => expect(named('show').at(-1)).toEqual(['show', 77n, 5]));
  await native.stopLoop();
  // The engine lets go of the window before it is destroyed.
  expect(calls.slice(-2)).toEqual([['detach'], ['destroy', 77n]]);
});

test('an engine refuses what is no package', async () => {
  await prepare();
  expect(await native.loadPackage(new Blob([new Uint8Array(40)]))).toEqual({
    ok: false,
    error: 'load_package failed: Invalid .kelvra file format',
  });
  // This one is properly packed, so it gets past the format check and is refused for its empty
  // chain.
  const empty = { manifest: { ...defaultManifest, chain: { passes: [] } }, assets: new Map() };
  expect(await native.loadPackage(new Blob([await encryptKelvraPackage(empty)]))).toMatchObject({
    error: 'load_package failed: Missing or empty filter chain',
  });
});
