/*
 * Runs the project store's actions in sequence against the real history and the manifest helpers,
 * with only the clock faked. The tests share one store, so a fresh project is opened before each
 * of them, which also empties the undo history. Time stands still unless a test moves it, and
 * edits made without a pause between them therefore merge into one undo step. Records are mostly
 * compared by identity, because undo must bring back the same object and an edit must leave
 * untouched parts shared.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addManifestAssetEntry } from '../manifest/assetEntries';
import { defaultManifest } from '../manifest/defaultManifest';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { buildLayerStack } from '../stack/layerStack';
import { sortPassesByOrder } from '../stack/sortPassesByOrder';
import { continueEdit, editManifest } from './editManifest';
import { undoHistoryStats, useProjectStore } from './projectStore';

/**
 * The getter, not a state: each call reads the state of that moment, since every action replaces
 * the state object and a kept one goes stale.
 */
const store = useProjectStore.getState;
const project = () => store().project!;
/**
 * Moves the faked `Date.now()`, too. The default of one second is well past the 400 ms within
 * which edits merge.
 */
const later = (milliseconds = 1000) => vi.advanceTimersByTime(milliseconds);

/**
 * The id defaults to the file name, so tests can address an asset as 'a.png'. What `more` holds
 * wins over these defaults.
 */
function asset(type: ProjectAsset['type'], name: string, more: object = {}): ProjectAsset {
  return { id: name, type, name, originalPath: `assets/${name}`, metadata: {}, ...more };
}

/** Adds the file as the importers do: the asset, then its entry. */
function add(added: ProjectAsset) {
  // Two edits, but no time passes between them, so the history keeps one step for both. The second
  // reads the manifest anew and thus sees what the first left.
  store().addAsset(added);
  store().updateManifest(addManifestAssetEntry(project().manifest, added));
}

/**
 * The smallest edit that can be told apart afterwards: it goes through `updateManifest`, which
 * records without comparing.
 */
const describe = (description: string) =>
  store().updateManifest({ ...project().manifest, description });

// The clock has to be faked before the project is made, as its dates and the times in the history
// come from it.
beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  store().createNewProject('new_filter');
});

// Undoing the only edit gives back the very record, yet the project stays dirty: the store doesn't
// track which state was last saved.
test('a new project is the default filter, clean and without a past', () => {
  expect(JSON.stringify(project().manifest)).toBe(JSON.stringify(defaultManifest));
  expect([store().isDirty, store().canUndo()]).toEqual([false, false]);
  const fresh = project();
  describe('x');
  store().undo();
  expect(project()).toBe(fresh);
  expect(store().isDirty).toBe(true);
});

// Each edit renews the time of the step, so ten edits 399 ms apart chain into one although they
// span 3591 ms. The further millisecond makes the gap 400, which is no longer below the window,
// and 'last' gets a step of its own.
test('a drag is one undo step however long it lasts', () => {
  const fresh = project();
  for (let move = 0; move < 10; move += 1) {
    describe(`${move}`);
    later(399);
  }
  later(1);
  describe('last');
  store().undo();
  expect(project().manifest.description).toBe('9');
  store().undo();
  expect(project()).toBe(fresh);
});

// No time passes here, so by the clock alone 'two' would merge into the step that redo put back,
// and one undo would lose 'one' as well.
test('an edit right after a redo is a step of its own', () => {
  describe('one');
  store().undo();
  store().redo();
  describe('two');
  store().undo();
  expect(project().manifest.description).toBe('one');
});

// The first round has an edit to add and the second hands back the same manifest, which records
// nothing. Both must end the step: otherwise 'edited' would join the import even a second later,
// and the first undo would skip `imported`.
test('what an import brings along joins its step, and what the author does next never does', () => {
  const fresh = project();
  for (const tracks of [['hum'], []]) {
    describe('imported');
    later();
    continueEdit((manifest) => (tracks.length > 0 ? { ...manifest, audio: { tracks } } : manifest));
    const imported = project();
    later();
    describe('edited');
    store().undo();
    expect(project()).toBe(imported);
    store().undo();
    expect(project()).toBe(fresh);
  }
});

// `editManifest` compares by content, so even a deep clone counts as unchanged. `updateManifest`
// doesn't compare; it stamps a new record and that is a step.
test('an edit that changes nothing is no step, a whole manifest that is handed over is one', () => {
  store().renameProject('new_filter');
  editManifest((manifest) => structuredClone(manifest));
  expect([store().canUndo(), store().isDirty]).toEqual([false, false]);
  store().updateManifest(project().manifest);
  expect([store().canUndo(), store().isDirty]).toEqual([true, true]);
});

// The snapshot of step n holds the description n - 1. Of sixty, those of steps 11 to 60 stay, so
// the oldest state within reach says '10'.
test('fifty steps are kept', () => {
  for (let step = 1; step <= 60; step += 1) {
    describe(`${step}`);
    later();
  }
  expect(undoHistoryStats().depth).toBe(50);
  while (store().canUndo()) store().undo();
  expect(project().manifest.description).toBe('10');
});

// The cap is 192 MiB. Three snapshots of 60 make 180 and a fourth would make 240; two of 100
// already make 200. One of 200 is over the cap by itself, but the newest snapshot is kept
// regardless, so that the last edit can be undone.
test.each([
  [60, 3],
  [100, 1],
  [200, 1],
])('snapshots with %d MiB each of their own: %d stay', (size, depth) => {
  // A length is all that is counted, so the test needs no real memory.
  const buffer = () => ({ byteLength: size * 1024 * 1024 }) as Uint8Array;
  // Makes a first snapshot, of the project without assets. It counts no bytes, but it is the
  // oldest and goes first when the cap is passed.
  store().addAsset(asset('image', 'a', { data: buffer() }));
  for (let step = 0; step < 5; step += 1) {
    later();
    const assets = [asset('image', 'a', { data: buffer() })];
    // Set past the actions, so the new buffer makes no step itself; the description edit after it
    // then records a state that owns this buffer.
    useProjectStore.setState({ project: { ...project(), assets } });
    describe(`${step}`);
  }
  expect(undoHistoryStats()).toEqual({ depth, distinctAssetMB: depth * size });
});

// A model of the history, a list of records and a position in it, runs beside the store through
// 600 random moves. After each move both must agree on the record, its content and whether undo
// and redo are possible.
test('any edits, undone and redone in any order, lead back to the very same records', () => {
  // The seed is fixed, so a failure repeats with the same moves. The product stays below 2^53 and
  // is therefore exact.
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % below;
  };
  // The range is one longer than the list, so now and then, and with no assets at hand, the id is
  // 'nobody' and the action has to cope with an unknown asset.
  const anyId = () => project().assets[random(project().assets.length + 1)]?.id ?? 'nobody';
  // Some of these may change nothing, such as game settings without a game block, and selecting is
  // no edit. The loop finds out by comparing records, so an entry here needn't always have an
  // effect.
  const edits = [
    () => add(asset('model', `head${random(3)}.glb`, { id: `m${random(1e6)}` })),
    () => add(asset('texture', `head${random(3)}.png`, { id: `t${random(1e6)}` })),
    () => store().duplicateAsset(anyId()),
    () => store().removeAsset(anyId()),
    () => store().setAssetText(anyId(), 'text'),
    () => store().setAssetTransform(anyId(), { position: [random(9), 0, 0] }),
    () => store().setAssetGameWorld(anyId(), random(2) === 1),
    () => store().setAssetAnimationState(anyId(), { currentTime: random(9) }),
    () => store().selectAsset(anyId()),
    () => store().setManifestType(random(2) ? 'game' : 'effect'),
    () => store().setGameConfig({ fixedHz: random(60) }),
    () => store().renameLayer('pass:a', `name ${random(5)}`),
    () => store().setHairConfig(random(2) ? { mode: 'shader' } : null),
    () => store().setBackgroundSegmentationConfig(random(2) ? { mode: 'blur' } : null),
    () => store().setCustomShaderPass(random(2) ? { id: 'x', shader: 'void main() {}' } : null),
    () => store().renameProject(`name_${random(5)}`),
  ];
  // The text is taken at once: an edit that wrote into an old record in place would pass the
  // identity check and fail only against this.
  const remember = (record: ProjectRecord) => ({ record, text: JSON.stringify(record) });
  let steps = [remember(project())];
  let at = 0;

  // The pause before each move keeps the edits of different rounds from merging, which the model
  // doesn't imitate.
  for (let round = 0; round < 600; round += 1) {
    later();
    const choice = random(10);
    // A draw of 0 to 2 undoes and 3 or 4 redoes. At the start of the list an undo draw turns into
    // a redo, and where neither is possible the round makes an edit.
    if (choice < 3 && at > 0) {
      store().undo();
      at -= 1;
    } else if (choice < 5 && at < steps.length - 1) {
      store().redo();
      at += 1;
    } else {
      edits[random(edits.length)]!();
      // An edit after some undos cuts off what could have been redone, as `record` does. When the
      // record is still the same, nothing was recorded and the redo steps must survive.
      if (project() !== steps[at]!.record) {
        // Older steps than the history keeps can't be reached any more.
        steps = [...steps.slice(0, at + 1), remember(project())].slice(-51);
        // The 51 records are the present one and the fifty before it, so the position is 50 at
        // most.
        at = steps.length - 1;
      }
    }
    expect(project()).toBe(steps[at]!.record);
    expect(JSON.stringify(project())).toBe(steps[at]!.text);
    expect([store().canUndo(), store().canRedo()]).toEqual([at > 0, at < steps.length - 1]);
  }
});

// An empty type counts as lacking and becomes 'effect'. The id is left out of the record, so a
// random UUID takes its place, which shows in the 4 that opens the third group.
test('opening a project fills what it lacks and forgets the past', () => {
  describe('x');
  const { id, ...record } = project();
  store().loadProject({ ...record, manifest: { ...record.manifest, type: '' } });
  expect(project().manifest.type).toBe('effect');
  expect(project().id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4/);
  expect(project().id).not.toBe(id);
  expect([store().canUndo(), store().isDirty]).toEqual([false, false]);
});

// Sharing is what keeps snapshots cheap: the history counts a buffer once however many records
// refer to it, so an edit that cloned assets would fill the memory cap.
test('an edit leaves what it does not touch shared', () => {
  const data = new Uint8Array(4);
  add(asset('texture', 'a.png', { data }));
  add(asset('texture', 'b.png'));
  const before = project();
  store().setAssetVisibility('b.png', false);
  expect(project().assets[0]).toBe(before.assets[0]);
  expect(project().manifest).toBe(before.manifest);
  store().renameLayer('x', 'y');
  expect(project().manifest.assets).toBe(before.manifest.assets);
  expect(project().assets[0]?.data).toBe(data);
});

test('a hidden model is hidden in the filter, too', () => {
  add(asset('model', 'hat.glb'));
  // Gives the manifest entry and the layer built from it; hiding has to reach both, not just the
  // asset's own `visible`.
  const isShown = () => [
    project().manifest.assets?.hat,
    buildLayerStack(project().manifest, project().assets).find(({ id }) => id === 'asset:hat'),
  ];
  store().setAssetVisibility('hat.glb', false);
  expect(isShown()).toMatchObject([{ enabled: false }, { enabled: false }]);
  store().setAssetVisibility('hat.glb', true);
  expect(isShown()).toMatchObject([{ enabled: true }, { enabled: true }]);

  // As an older file could have it, where only the 3D view left it out.
  const assets = project().assets.map((model) => ({ ...model, visible: false }));
  // The entry still says enabled while the asset says hidden. Loading settles this in favour of
  // the entry, so the filter looks as it did.
  store().loadProject({ ...project(), assets });
  expect(isShown()).toMatchObject([{ enabled: true }, { enabled: true }]);
});

// Each call lacks what it needs: a game block, a known asset, a layer that may be renamed or a
// name that isn't blank. Without a project, even calls with good arguments, and undo, leave the
// store as it is.
test('actions that find nothing to do record nothing', () => {
  const before = project();
  store().setGameConfig({ fixedHz: 1 });
  store().setAssetVisibility('nobody', true);
  store().setAssetAnimationState('nobody', {});
  store().renameLayer('camera', 'x');
  store().renameLayer('x', '  ');
  store().bakeAssetCenterOffset('nobody', [0, 0, 0]);
  expect([store().duplicateAsset('nobody'), store().canUndo()]).toEqual([null, false]);
  expect(project()).toBe(before);
  store().clearProject();
  store().setHairConfig({});
  store().setFaceMaskConfig({ enabled: true });
  store().undo();
  expect([store().project, store().isDirty]).toEqual([null, false]);
});

// Both copies are made in the same faked millisecond, which their ids must survive. The number in
// a name comes from the manifest key, head_2 giving "head (2)", and the extension is dropped.
test('a copy of a model stands beside it and is edited by itself', () => {
  add(asset('model', 'head.glb', { id: 'head' }));
  const [first, second] = [store().duplicateAsset('head')!, store().duplicateAsset('head')!];
  expect(first).toMatch(/^head-copy-[0-9a-z]+$/);
  expect(first).not.toBe(second);
  expect(project().assets.map(({ name, manifestKey }) => [name, manifestKey])).toEqual([
    ['head.glb', 'head'],
    ['head (2)', 'head_2'],
    ['head (3)', 'head_3'],
  ]);
  // The entry moves along x as well, from 0 to 2, not just the asset's transform.
  expect(project().manifest.assets?.head_2?.position).toEqual([2, 0, 0]);

  store().setAssetGameWorld(first, true);
  store().setAssetHeadAnchor(first, { point: [0, 1, 0] });
  expect(project().manifest.assets?.head).not.toHaveProperty('gameWorld');
  expect(project().manifest.assets?.head_2).toMatchObject({
    gameWorld: true,
    headAnchor: { point: [0, 1, 0] },
  });
  // Leaving the game world takes the head anchor along.
  store().setAssetGameWorld(first, false);
  expect(project().manifest.assets?.head_2).not.toHaveProperty('headAnchor');
});

test('of a model that an older project has twice, a copy of either is in the filter', () => {
  add(asset('model', 'head.glb', { id: 'played' }));
  const { assets, ...others } = project();
  // The twin comes first and has no `manifestKey`, so its entry can be found only by its file.
  // After loading, the key still belongs to the asset that had it.
  store().loadProject({
    ...others,
    assets: [asset('model', 'head.glb', { id: 'twin' }), ...assets],
  });
  store().duplicateAsset('twin');
  expect(Object.keys(project().manifest.assets!)).toEqual(['head', 'head_2']);
  expect(project().assets.map(({ manifestKey }) => manifestKey)).toEqual([
    undefined,
    'head',
    'head_2',
  ]);
});

// The pass names the shader by its bare file name. The copies get paths of their own, so renaming
// the first one to halo must not be taken for a rename of glow.frag.
test('a copied shader is a file of its own: renaming it leaves the passes alone', () => {
  store().addAsset(asset('shader', 'glow.frag', { originalPath: 'shaders/glow.frag' }));
  const chain = { passes: [{ id: 'glow', shaderFile: 'glow.frag' }] };
  store().updateManifest({ ...project().manifest, chain });
  const copies = [1, 2].map(() => store().duplicateAsset('glow.frag')!);
  expect(project().assets.map(({ originalPath }) => originalPath)).toEqual([
    'shaders/glow.frag',
    'shaders/glow_2.frag',
    'shaders/glow_3.frag',
  ]);
  expect(store().renameShaderFile(copies[0]!, 'halo').ok).toBe(true);
  expect(project().manifest.chain).toEqual(chain);
});

test('files of one name and different kinds keep to their own entries', () => {
  for (const [type, name] of [
    ['model', 'logo.glb'],
    ['texture', 'logo.png'],
  ] as const) {
    // Both names give the key logo, so the second file gets logo_2.
    add(asset(type, name, { originalPath: `assets/${name}` }));
  }
  // Added without an entry. Its removal must not fall back on logo, the key that its name would
  // suggest.
  store().addAsset(asset('shader', 'logo.frag', { originalPath: 'shaders/logo.frag' }));
  store().removeAsset('logo.frag');
  expect(Object.keys(project().manifest.assets!)).toEqual(['logo', 'logo_2']);
  store().removeAsset('logo.png');
  expect(Object.keys(project().manifest.assets!)).toEqual(['logo']);
});

// The names are chosen so that one ends in the other: 'banana.png' in 'a.png' and 'main.lua' in
// 'n.lua'. A search by the end of the path would remove the wrong entry or clear the game's
// script.
test('removing a file takes along its own entry only', () => {
  for (const name of ['banana.png', 'a.png']) add(asset('texture', name));
  add(asset('script', 'main.lua', { originalPath: 'scripts/main.lua' }));
  store().addAsset(asset('script', 'n.lua'));
  store().selectAsset('a.png');
  store().removeAsset('a.png');
  expect(Object.keys(project().manifest.assets!)).toEqual(['banana']);
  expect(store().selectedAssetId).toBeNull();
  store().removeAsset('n.lua');
  expect(project().manifest.game?.script).toBe('scripts/main.lua');
  store().removeAsset('main.lua');
  expect(project().manifest.game?.script).toBe('');

  // Two files of one name in different folders: x has no entry, and removing it must leave the
  // entry whose path points to y.
  for (const folder of ['x', 'y']) {
    store().addAsset(
      asset('image', 'd.png', { id: folder, originalPath: `assets/${folder}/d.png` }),
    );
  }
  store().updateManifest({ assets: { y: { file: 'assets/y/d.png' } } });
  store().removeAsset('x');
  expect(Object.keys(project().manifest.assets!)).toEqual(['y']);

  // The asset's key leads to no entry, so the entry has to be found by its file, although it goes
  // by another name.
  store().updateManifest({ assets: { other: { file: 'assets/c.png' } } });
  store().addAsset(asset('texture', 'c.png', { manifestKey: 'gone' }));
  store().removeAsset('c.png');
  expect(project().manifest.assets).toEqual({});
});

// While a second asset still has the same file, the audio block stays as it is. With the last one
// go its tracks, in the short and the long form, and its triggers; the other track and the volume
// remain.
test('a removed sound leaves nothing behind that would play it', () => {
  for (const id of ['old', 'new']) add(asset('audio', 'boom.wav', { id }));
  const audio = {
    tracks: ['boom', { asset: 'other' }, { asset: 'boom' }],
    triggers: [{ asset: 'boom' }],
    masterVolume: 1,
  };
  store().updateManifest({ ...project().manifest, audio });
  store().removeAsset('old');
  expect(project().manifest.audio).toEqual(audio);
  store().removeAsset('new');
  const left = { tracks: [{ asset: 'other' }], triggers: [], masterVolume: 1 };
  expect(project().manifest.audio).toEqual(left);
});

// Entry and script path belong to the file, not to one asset, so they may go only with the last
// asset that has it.
test('of a file imported twice, the first can go without taking the entry along', () => {
  for (const id of ['old', 'new']) {
    add(asset('texture', 'logo.png', { id }));
    add(asset('script', 'main.lua', { id: `${id} script` }));
  }
  store().removeAsset('old');
  store().removeAsset('old script');
  expect(project().manifest.assets).toHaveProperty('logo');
  expect(project().manifest.game?.script).toBe('assets/main.lua');
  store().removeAsset('new');
  expect(project().manifest.assets).toEqual({});
});

test('renaming a shader file follows every reference that means it', () => {
  const shader = (path: string) =>
    asset('shader', path.split('/').at(-1)!, { id: path, originalPath: path });
  for (const path of ['shaders/old.frag', 'other/old.frag', 'shaders/taken.frag']) {
    store().addAsset(shader(path));
  }
  // Four ways to mean the same file: the full path, the path with a leading dot, the bare name and
  // a foreign folder with a backslash. All are rewritten to the new full path.
  const references = ['shaders/old.frag', './shaders/old.frag', 'old.frag', 'x\\old.frag'];
  store().updateManifest({
    chain: { passes: references.map((shaderFile, id) => ({ id: `${id}`, shaderFile })) },
    metadata: { faceMask: { fragmentShaderFile: 'other/old.frag' } },
    name: 'old.frag',
  });
  const { renameShaderFile } = store();
  expect(renameShaderFile('shaders/old.frag', ' glow ')).toEqual({
    ok: true,
    fileName: 'glow.frag',
  });
  expect(project().assets[0]).toMatchObject({
    name: 'glow.frag',
    originalPath: 'shaders/glow.frag',
  });
  const { chain, metadata, name } = project().manifest;
  expect(new Set(chain?.passes?.map((pass) => pass.shaderFile))).toEqual(
    new Set(['shaders/glow.frag']),
  );
  // This reference is the exact path of another file with the same name, so it must stay. The
  // manifest's own name merely reads like a file name.
  expect(metadata?.faceMask?.fragmentShaderFile).toBe('other/old.frag');
  expect(name).toBe('old.frag');

  // Ids here are the first paths, and a rename changes the path but not the id. So
  // 'shaders/old.frag' still finds the renamed file, while 'shaders/glow.frag' finds none.
  const refusal = (id: string, fileName: string) => renameShaderFile(id, fileName);
  const before = project();
  expect([
    refusal('shaders/glow.frag', 'x'),
    refusal('shaders/old.frag', '  '),
    refusal('shaders/old.frag', 'sub/glow'),
    refusal('shaders/old.frag', '.frag'),
    refusal('shaders/old.frag', 'TAKEN'),
  ]).toEqual(
    [
      'That shader file is no longer in the project.',
      'Enter a filename.',
      'Enter the filename only; Studio keeps it in its current folder.',
      'Use letters, numbers, dots, hyphens or underscores, ending in .frag.',
      'A file already ships as shaders/TAKEN.frag.',
    ].map((error) => ({ ok: false, error })),
  );
  // A refused rename must not even stamp the project, as that would make an undo step.
  expect(project()).toBe(before);
});

// A pass without an order sorts before one with order 1, and the custom pass has to land behind
// both. It also gets the id custom_shader in place of its own, by which it is found again for
// removal.
test('the custom pass comes last, and a chain is never left empty', () => {
  store().updateManifest({ chain: { passes: [{ id: 'lut', order: 1 }, { id: 'passthrough' }] } });
  store().setCustomShaderPass({ id: 'x', shader: 's' });
  expect(sortPassesByOrder(project().manifest).map(({ pass }) => pass.id)).toEqual([
    'passthrough',
    'lut',
    'custom_shader',
  ]);
  store().updateManifest({ chain: { passes: [{ id: 'custom_shader' }] } });
  store().setCustomShaderPass(null);
  expect(project().manifest.chain?.passes?.map(({ id }) => id)).toEqual(['passthrough']);
});

// Choosing the type a second time must not lay the defaults over values set since, here the rate
// and the score text.
test('a game brings its defaults and its own settings stay', () => {
  store().setManifestType('game');
  expect(project().manifest).toMatchObject({
    type: 'game',
    game: { script: 'scripts/main.lua', memoryLimitBytes: 2_097_152 },
    metadata: { blendshapesRequired: true },
  });
  expect(project().manifest.metadata).not.toHaveProperty('studioTypeAuto');
  store().setGameConfig({ fixedHz: 30 });
  store().setGameUiConfig({ scoreText: 'score' });
  store().setManifestType('game');
  expect(project().manifest.game).toMatchObject({ fixedHz: 30, ui: { scoreText: 'score' } });
});
