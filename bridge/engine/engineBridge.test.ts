/*
 * Drives the whole bridge against small engines that are compiled for these tests, each with its
 * own name and, for some, a define that leaves functions out. Calls go in through the bridge's
 * public methods, and the test engine keeps a list of what reached it, which the tests read back
 * through its last-error text. Loading a package empties that list, so most expectations depend on
 * where the last load stands. The tests share one folder and one silenced console.warn; the last
 * ones need no engine and check the absent engine, the library search and the benchmark log.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { bindEngineLibrary } from './bindEngineLibrary';
import { createEngineBridge } from './engineBridge';
import type { EngineLibrary } from './engineLibrary';
import type { EngineRuntime } from './engineRuntime';
import { findEngineLibrary } from './findEngineLibrary';
import { readNativeSplit } from './nativeSplit';
import { engineRuntime } from './nodeRuntime';
import { compileEngine, engineFolder, testWithLibrary } from './testEngine/compileEngine';

const folder = engineFolder();
const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
beforeEach(() => warn.mockClear());

/**
 * Builds a bridge on the real Node runtime with a few parts replaced. A null file stands for a
 * machine without an engine. The library is bound only when the bridge first asks for it, so
 * calls() and library() give undefined until then.
 */
function bridgeTo(file: string | null, settings: Readonly<Record<string, string>> = {}) {
  let library: EngineLibrary | undefined;
  const runtime: EngineRuntime = {
    ...engineRuntime,
    platform: 'plan9',
    arch: 'mips',
    // Only the settings given here count; the environment of the machine that runs the tests has
    // no say.
    setting: (name) => settings[name],
    loadEngine: () => {
      if (!file) return null;
      library = bindEngineLibrary(file);
      return library;
    },
  };
  const native = createEngineBridge(runtime, { invoke: async () => ({ result: null }) });
  // Each entry ends in a semicolon, so "a;b;" splits into "a", "b" and an empty rest, which the
  // slice drops.
  const calls = () => library?.core.kelvra_last_error()?.split(';').slice(0, -1);
  return { native, calls, library: () => library };
}

/** Loads a package, which also makes the test engine forget its earlier calls. */
async function withChain(file: string) {
  const bridge = bridgeTo(file);
  await bridge.native.init();
  await bridge.native.loadPackage(new Blob(['abc']));
  // Leaves two entries in the engine's list, the package and the chain; later tests skip them with
  // slice(2).
  await bridge.native.buildChain(3.9, 2);
  return bridge;
}

testWithLibrary('the engine is brought from its library to a drawn frame', async () => {
  const { native, calls } = bridgeTo(compileEngine(folder, 'whole'));
  // A view that starts one byte into its buffer. The 9 before it must not reach the engine, which
  // is why "package 1..2" is expected below.
  const bytes = new Uint8Array([9, 1, 2]).subarray(1);
  // Asking for availability loads the library without initializing the engine, so the package
  // right after it is still refused.
  expect(await native.available()).toEqual({ available: true });
  expect(await native.loadPackage(new Blob([bytes]))).toEqual({
    ok: false,
    error: 'engine not initialized',
  });
  // The accented letter shows that C text is decoded as UTF-8.
  expect(await native.init()).toEqual({ ok: true, glRenderer: 'Tiny éngine' });
  expect(await native.init()).toMatchObject({
    glRenderer: 'Tiny éngine',
    alreadyInitialized: true,
  });
  // One "init" for two calls: the second was answered without the engine. The canvas has to be
  // named before it.
  expect(calls()).toEqual(['canvas #offscreen', 'init']);
  expect(await native.loadPackage(new Blob())).toEqual({
    ok: false,
    error: 'load_package failed: empty',
  });
  expect(await native.loadPackage(new Blob([bytes]))).toEqual({ ok: true });
  const frame = new Uint8Array(3 * 2 * 4).fill(8);
  // A loaded package isn't enough: frames are refused until a chain is built for it.
  expect(await native.renderFrame(frame, 3, 2)).toEqual({ ok: false, error: 'chain not built' });
  // Sizes are cut to whole numbers, so 3.9 becomes 3.
  expect(await native.buildChain(3.9, 2)).toEqual({ ok: true, outW: 3, outH: 2 });
  // The last argument of 0 reaches the engine as 1, as the list below shows. The engine is ready
  // only after the second model.
  expect(await native.loadModel(1, bytes, 0)).toEqual({ ok: true, ready: false });
  expect(await native.loadModel(5, bytes, 4)).toEqual({ ok: true, ready: true });
  expect(await native.requirements()).toEqual({ matte: true, hair: false });

  // The time must travel as a double: near 1.7 billion, 32-bit floats lie 128 apart and the
  // quarter second would be lost.
  const face = { buf: new Uint8Array(16).fill(3), w: 2, h: 2, ts: 1_700_000_000.25 };
  const drawn = await native.renderFrame(frame, 3, 2, face);
  expect(drawn).toMatchObject({ ok: true, buf: frame, ow: 3, oh: 2 });
  expect(calls()).toEqual([
    'package 1..2',
    'chain 3x2',
    'model 1 1/2 on 1',
    'model 5 1/2 on 4',
    'face 3 2x2 at 1700000000.250000',
  ]);
  // The engine would read past the end of either.
  expect(await native.renderFrame(frame, 3, 3)).toMatchObject({ ok: false });
  // The 3x3 frame would take 36 bytes and has 24; this 2x3 face would take 24 and has 16.
  expect(await native.renderFrame(frame, 3, 2, { ...face, h: 3 })).toMatchObject({ ok: false });

  await native.shutdown();
  // Shutdown also gives up the chain, though the library itself stays loaded.
  expect(await native.applyBeauty([])).toEqual({ ok: false, error: 'chain not built' });
});

testWithLibrary('live controls reach the engine in order', async () => {
  const { native, calls, library } = await withChain(compileEngine(folder, 'live'));
  const colour = { r: 1, g: 0.5, b: 0.25 };
  // The null and the unknown kind must be skipped without stopping the rest. "constructor" is a
  // name that every plain object inherits, so a careless table lookup would find something. The
  // fractions are exact in 32-bit floats, so they come back as the same text.
  const ops = [
    { t: 'skin_smoothing', v: 0.5 },
    null,
    { t: 'constructor', v: 1 },
    { t: 'contour', v: 0.5, hi: 0 },
    { t: 'contour', v: 0.25 },
    { t: 'foundation', v: 0.5, ...colour },
    { t: 'reshape_engine', v: 2 },
    { t: 'reshape', id: 44, v: -0.5 },
    { t: 'makeup', layer: 3, style: 6, ...colour, i: 1 },
    { t: 'clear' },
  ] as Parameters<typeof native.applyBeauty>[0];
  expect(await native.applyBeauty(ops)).toEqual({ ok: true });
  await native.applyReshape2dAsset('{"name":"é"}');
  // Null reaches the engine as empty text.
  await native.applyReshape2dAsset(null);
  await native.setReshapeDebug(8);
  await native.applyReflection([
    { t: 'env', name: 'studio' },
    { t: 'layer', layer: 1, state: 2 },
    { t: 'strength', v: 0.5 },
  ]);
  await native.setMirror(true);
  // 0 becomes 1, 0.1 is raised to 0.25 and 5 is lowered to 1.
  for (const scale of [0, 0.1, 5]) await native.setRenderScale(scale);
  // Called on the bound function itself. The handle uses all 64 bits, more than a JavaScript
  // number holds exactly, hence the bigint.
  library()?.gpuFrames?.kelvra_present_attach(0xfedcba9876543210n, 1, 1);
  // A contour with "hi" goes to the function with two values, even when "hi" is 0; one without it
  // goes to the older function.
  expect(calls()?.slice(2)).toEqual([
    'smoothing 0.5',
    'contour 0.5 0',
    'contour 0.25',
    'foundation 0.5 1 0.5 0.25',
    'warp 2',
    'reshape 44 -0.5',
    'makeup 3 6 1 0.5 0.25 1',
    'clear',
    'asset \'{"name":"é"}\'',
    "asset ''",
    'debug 8',
    'env studio',
    'layer 1 2',
    'strength 0.5',
    'mirror 1',
    'scale 1',
    'scale 0.25',
    'scale 1',
    'attach fedcba9876543210',
  ]);

  expect(await native.readLandmarks()).toEqual({ ok: true, count: 0 });
  await native.loadModel(1, new Uint8Array(1), 1);
  const { data, count } = (await native.readLandmarks()) as { data: Float32Array; count: number };
  // The count is in points and the data in single coordinates: 478 points make 956 floats. The
  // last value, 238.75, is a quarter of its index 955, so the array was filled to its end.
  expect([count, data.length, data[955]]).toEqual([478, 956, 238.75]);

  // The two parts differ in length, which shows that each is read by its own size.
  expect(await native.importHdr('/sky.hdr', 'sky')).toEqual({
    ok: true,
    name: 'sky',
    diffuse: new Uint8Array([7, 7, 7]),
    specular: new Uint8Array([8, 8, 8, 8]),
  });
  expect(await native.importHdr('/sky.hdr', 'half')).toEqual({
    ok: false,
    error: 'baked environment is empty',
  });
  expect(await native.importHdr('/missing', 'sky')).toMatchObject({ ok: false });

  const gpu = library()?.gpuFrames;
  // If the set were missing, null would reach the matcher and fail the test. The fraction in 1.5
  // shows that times aren't rounded to whole milliseconds.
  expect(gpu && readNativeSplit(gpu)).toMatchObject({
    modelsMs: 1.5,
    hairMs: 5,
    framebufferWidth: 720,
    passBreakdown: [],
    passTimed: false,
    passTimingReason: 'no timer',
  });
});

testWithLibrary('a game is tapped, steered and listened to', async () => {
  const { native, calls } = await withChain(compileEngine(folder, 'game'));
  expect(await native.gameReady()).toEqual({ ok: true, ready: true });
  expect(await native.gameTap(0.5, 0.25)).toEqual({ ok: true });
  expect(await native.gameTap(-1, 0)).toEqual({ ok: false });
  expect(await native.gameInput('jump', 0, 1, 0.5)).toEqual({ ok: true });
  // The refused tap at -1 leaves no entry.
  expect(calls()?.slice(2)).toEqual(['tap 0.5 0.25', 'input jump 0 1 0.5']);
  const score = { event: 'score', data: { points: 3 }, sequence: 1 };
  expect(await native.gameDrainEvents()).toEqual({ ok: true, events: [score] });
  // Events are handed out once; a second drain finds none.
  expect(await native.gameDrainEvents()).toEqual({ ok: true, events: [] });
  await native.gameRestart();
  // Even a failed drain gives an array, so the page can loop over it unchecked.
  expect(await native.gameDrainEvents()).toMatchObject({ ok: false, events: [] });
});

testWithLibrary('an older engine keeps what it has', async () => {
  const { native } = await withChain(compileEngine(folder, 'old', 'ONLY_CORE'));
  // One warning for each optional set, in the order of the optionalSets table. Only the first
  // argument is compared.
  expect(warn.mock.calls.map(([text]) => text)).toEqual([
    '[native-engine] engine predates kelvra_audio_ready:',
    '[native-engine] engine predates the 2D reshape asset API:',
    '[native-engine] engine predates contour/foundation/freckles/sharpening controls:',
    '[native-engine] engine predates the reshape warp switch:',
    '[native-engine] engine predates the reshape landmark-debug overlay:',
    '[native-engine] engine predates the 2D landmark readback:',
    '[native-engine] engine predates reflection live controls:',
    '[native-engine] engine predates the GPU frame path; using the CPU route:',
  ]);
  // A control that the engine lacks is passed over and the list still succeeds, while the calls
  // below report that they are unavailable.
  expect(await native.applyBeauty([{ t: 'freckles', v: 1 }])).toEqual({ ok: true });
  expect(await native.applyReshape2dAsset('')).toEqual({ ok: false, unavailable: true });
  expect(await native.readLandmarks()).toEqual({ ok: false, unavailable: true });
  expect(await native.audioReady()).toEqual({ ok: true, ready: false });
  expect(await native.reflectionAvailable()).toBe(false);
  expect(await native.importHdr('', '')).toMatchObject({ error: 'engine predates HDR import' });

  const partly = await withChain(compileEngine(folder, 'partly', 'WITHOUT_PASS_LIST'));
  // A set with one function missing is dropped whole, so the mirror goes with it. Reflection is a
  // set of its own and stays.
  expect(partly.library()?.gpuFrames).toBeNull();
  expect(await partly.native.setMirror(true)).toMatchObject({
    error: 'engine predates the live mirror',
  });
  expect(await partly.native.reflectionAvailable()).toBe(true);
});

testWithLibrary('a library that can’t be bound stays out for good', async () => {
  // The missing function is a core one, so the whole library is refused, not just a set.
  const file = compileEngine(folder, 'broken', 'WITHOUT_GAME_READY');
  const { native } = bridgeTo(file);
  const first = await native.available();
  expect(first).toMatchObject({
    available: false,
    reason: expect.stringMatching(/^koffi load failed: .*kelvra_game_ready/),
  });
  // A working library now lies at the same path, yet the session keeps its first failure and
  // doesn't load again. That is also why there is only one warning.
  writeFileSync(file, readFileSync(compileEngine(folder, 'mended')));
  expect(await native.init()).toEqual({ ok: false, error: first.reason });
  expect(warn).toHaveBeenCalledTimes(1);
});

test('an absent engine is reported plainly', async () => {
  const { native } = bridgeTo(null);
  const error = 'no native engine for plan9/mips';
  expect(await native.available()).toEqual({ available: false, reason: error });
  expect(await native.init()).toEqual({ ok: false, error });
  // Without an engine, questions get a neutral answer and calls with nothing to stop succeed; only
  // work that needs the engine fails.
  expect(await native.requirements()).toEqual({ matte: false, hair: false });
  expect(await native.gameReady()).toEqual({ ok: true, ready: false });
  expect(await native.gameTap(0, 0)).toEqual({ ok: false });
  expect(await native.gamePause()).toEqual({ ok: true });
  expect(await native.shutdown()).toEqual({ ok: true });
});

test('the library is looked for beside the program, then in its resources', () => {
  const [program, resources] = [join(folder, 'program'), join(folder, 'resources')];
  const find = () => findEngineLibrary('win32', 'x64', [program, resources]);
  expect(find()).toBeUndefined();
  // Filled in reverse order of the search: the library is first found in the resources, then
  // beside the program, because that folder comes first in the list. An empty file will do, as
  // only its existence is checked.
  for (const place of [resources, program]) {
    const library = join(place, 'native', 'win-x64');
    mkdirSync(library, { recursive: true });
    writeFileSync(join(library, 'kelvra_engine.dll'), '');
    expect(find()).toBe(join(library, 'kelvra_engine.dll'));
  }
  // No location is known for this system, so the folders don't matter.
  expect(findEngineLibrary('linux', 'x64', [program])).toBeUndefined();
});

test('the benchmark log is one JSON object a line', async () => {
  const path = join(folder, 'logs', 'deep', 'bench.jsonl');
  // The second bridge must append to the first one's file. The spaces around the path are trimmed,
  // and the folders are created.
  for (let run = 0; run < 2; run += 1) {
    const { native } = bridgeTo(null, { KELVRA_BENCH_LOG: `  ${path} ` });
    await native.setPaused(true);
    // An empty event name is logged as "renderer.event".
    expect(await native.benchmarkEvent('', { monoMs: 1, bytes: 2 })).toEqual({
      ok: true,
      enabled: true,
      path,
    });
  }
  const lines = readFileSync(path, 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => JSON.parse(line));
  const run = ['session.start', 'loop.paused', 'renderer.event'];
  expect(lines.map(({ event }) => event)).toEqual([...run, ...run]);
  expect(lines[0]).not.toHaveProperty('monoMs');
  // Entries keep the order in which they were written, so this also fixes the order of fields
  // after the first. The caller's monoMs comes before the event name.
  expect(Object.entries(lines[2]).slice(1)).toEqual([
    ['monoMs', 1],
    ['event', 'renderer.event'],
    ['bytes', 2],
  ]);

  // A setting of nothing but spaces counts as none.
  const off = bridgeTo(null, { KELVRA_BENCH_LOG: '   ' });
  expect(await off.native.benchmarkEvent('x')).toEqual({ ok: true, enabled: false, path: null });
  // This path runs through the log file as if it were a folder, so it can't be opened. The log
  // stays off and the call doesn't throw.
  const impossible = bridgeTo(null, { KELVRA_BENCH_LOG: join(path, 'x') });
  expect(await impossible.native.benchmarkEvent('x')).toMatchObject({ enabled: false });
  expect(existsSync(join(path, 'x'))).toBe(false);
});
