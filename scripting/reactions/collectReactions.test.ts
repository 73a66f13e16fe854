/*
 * Checks the whole list of reactions through collectReactions, from small handwritten manifests to
 * the texts that a user reads. The collect helper supplies a single model asset and turns a
 * path-to-text record into script files. The reasons helper boils the result down to a map from
 * entry id to what is wrong, which most health tests compare. Many tests pin exact ids and order,
 * so a change to either in a collector shows up here.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';
import { defaultDissolve } from '../../scene/materialFx';
import { collectReactions } from './collectReactions';

const faceTracking = { metadata: { faceTrackingRequired: true } };

/**
 * Takes any object and casts it, so that tests can pass manifests that the type would refuse.
 */
function collect(manifest: object, scripts: Record<string, string> = {}) {
  const files = Object.entries(scripts).map(([path, text]) => ({ id: path, path, text }));
  const hat: ProjectAsset = {
    id: 'a',
    type: 'model',
    name: 'hat.glb',
    originalPath: 'assets/hat.glb',
    metadata: {},
  };
  return collectReactions(manifest as FilterManifest, { assets: [hat], files });
}

/**
 * An empty string means healthy, and a missing key means that there is no entry. Automatic entries
 * are left out, so tests needn't list the tracking that a model brings along.
 */
const reasons = (manifest: object, scripts?: Record<string, string>) =>
  Object.fromEntries(
    collect(manifest, scripts)
      .filter(({ automatic }) => !automatic)
      .map(({ id, health }) => [id, health.ok ? '' : health.reason]),
  );

const revealed = (dissolve: object) => ({
  ...faceTracking,
  assets: { hat: { type: 'model3d', file: 'assets/hat.glb', material: { '*': { dissolve } } } },
});

test('a material reveal says what it does, and where it is set', () => {
  // The odd casing is deliberate: the settings must be read as left eye, wink and pingPong all the
  // same.
  const trigger = { binding: 'Event', gesture: 'WINK', eye: 'Left', mode: 'pingpong' };
  const manifest = revealed({ trigger });
  // An empty trigger object still counts as a trigger and reads as continuous, with 0.15 to 0.8 as
  // its range. The key holds both characters that a JSON pointer escapes: "/" becomes "~1" and "~"
  // becomes "~0".
  Object.assign(manifest.assets.hat.material, { 'a/b~*': { dissolve: { trigger: {} } } });
  const [first, second] = collect(manifest);
  expect(first).toMatchObject({
    id: 'material:hat:*',
    trigger: 'Left eye winks',
    effect: 'Reveal every material on hat.glb and back',
    detail: 'there and back',
    health: { ok: true },
    owner: { layerRowId: 'asset:hat' },
  });
  expect(second).toMatchObject({
    effect: 'Fade every material matching a/b~* in and out',
    detail: 'follows the signal from 0.15 to 0.8',
    owner: { path: '/assets/hat/material/a~1b~0*/dissolve/trigger' },
  });
});

test('models and passes go by the names that their author gave them', () => {
  const trigger = { binding: 'event' };
  // Names are stored under row ids, with a prefix for the kind and then the asset key or pass id.
  const studioLayerNames = { 'asset:hat': 'Crown', 'pass:glow': 'Halo' };
  const manifest = {
    ...revealed({ trigger }),
    metadata: { ...faceTracking.metadata, studioLayerNames },
    chain: { passes: [{ id: 'glow', shaderFile: 'glow.frag', triggers: [trigger] }] },
  };
  // Pins the order too: material, then shader, then the automatic tracking entry.
  expect(collect(manifest)).toMatchObject([
    { effect: 'Reveal every material on Crown', owner: { label: 'Crown' } },
    { owner: { label: 'Halo' } },
    { automatic: true, owner: { label: 'Crown' } },
  ]);
});

test('a material effect whose dissolve is off or static is no reaction', () => {
  // The default block alone, or with just one of the two switches changed, must not be listed.
  for (const dissolve of [{}, { enabled: true }, { static: false }]) {
    const rule = { ...defaultDissolve(), ...dissolve };
    expect(collect(revealed(rule)).filter(({ kind }) => kind === 'material')).toEqual([]);
  }
});

test('a material reveal that cannot work says why', () => {
  const trigger = { binding: 'event', signal: 'headYaw' };
  const reason = (dissolve: object) => reasons(revealed(dissolve))['material:hat:*'];
  // Undefined, not an empty string: a trigger bound to "none" gives no entry at all, whatever its
  // casing.
  expect(reason({ trigger: { binding: 'NONE' } })).toBeUndefined();
  expect(reason({ trigger })).toContain('Nothing in the filter ever assigns headYaw');
  expect(reason({ trigger: {} })).toContain('names no signal');
  expect(reason({ trigger: { binding: 'event', gesture: 'raw' } })).toContain('A raw gesture');
  // Same trigger as in a working reveal, but without the metadata that requires face tracking.
  const untracked = { ...revealed({ trigger: { binding: 'event' } }), metadata: {} };
  expect(reasons(untracked)['material:hat:*']).toContain('Face tracking is off');
});

test('a raw gesture is named after its signal, and only an eyelid moves by accident', () => {
  // Both signals use the raw gesture. The blink must carry one note of advice and the smile none.
  const cases = { mouthSmileLeft: 'Set off by mouth smile left', eyeBlink_L: 'Any blink' };
  for (const [signal, trigger] of Object.entries(cases)) {
    const [entry] = collect(revealed({ trigger: { binding: 'event', gesture: 'raw', signal } }));
    expect(entry).toMatchObject({ trigger, notes: { length: trigger === 'Any blink' ? 1 : 0 } });
  }
});

test('a shader trigger needs a shader and a float that the engine finds', () => {
  const on = (uniform?: string) => ({ binding: 'event', uniform });
  // The pass without an id stands second in the list but first by order, and it is the one
  // expected to find the top-level float "top". The pass "late" is expected to see no floats. The
  // null and "odd" members must be skipped without an entry.
  const passes = [
    { id: 'late', order: 2, shader: '', triggers: [on('top')] },
    { order: 1, shaderFile: 'shaders/glow.frag', triggers: [on('top'), on('glow'), on()] },
    { id: 'bare', triggers: [on('top'), null, 'odd'] },
    null,
  ];
  const uniforms = [{ name: 'top', type: 'float' }, { name: 'glow', type: 'vec3' }, 7];
  const manifest = { ...faceTracking, chain: { passes }, uniforms, triggers: [on('top')] };
  // A pass without an id goes by its place, so the second one is "#1". The last number is the
  // trigger's index in its list.
  expect(reasons(manifest)).toEqual({
    'shader:late:0': expect.stringContaining('Declared floats: none.'),
    'shader:#1:0': '',
    'shader:#1:1': expect.stringContaining('does not declare glow as a float'),
    'shader:#1:2': expect.stringContaining('names no uniform'),
    'shader:bare:0': expect.stringContaining('declares no shader'),
    'shader:top:0': expect.stringContaining('this block is never parsed'),
  });
  // Without passes, the same top-level triggers block that was reported as unparsed above becomes
  // the one that works.
  const single = { ...manifest, chain: {}, fragment: 'void main() {}' };
  expect(collect(single)).toMatchObject([
    { id: 'shader:top:0', owner: { label: 'This filter’s shader' }, health: { ok: true } },
  ]);
});

test('passes that share an id have entries of their own', () => {
  // Both passes would give "shader:glow:0", so the second must be renamed.
  const pass = { id: 'glow', shader: '', triggers: [{ uniform: 'amount' }] };
  const ids = collect({ chain: { passes: [pass, pass] } }).map(({ id }) => id);
  expect(new Set(ids).size).toBe(2);
});

test('a clip is listed with everything that starts it', () => {
  // Pairs an animation with the expected reason for each part of its entry ids. The first case has
  // two parts because autoplay and a named trigger are listed side by side.
  const cases: [animation: object, expected: object][] = [
    [
      { autoplay: true, when: 'a', speed: 2 },
      { autoplay: '', when: '' },
    ],
    [{ autoplay: false, when: 'off' }, { when: expect.stringContaining('binding is “none”') }],
    [{ autoplay: false, when: 'gone' }, { when: expect.stringContaining('“gone”') }],
    [
      { autoplay: false, when: 'constructor' },
      { when: expect.stringContaining('is not declared in "triggers"') },
    ],
    [{ autoplay: false }, { idle: expect.stringContaining('nothing ever starts') }],
    [{ trigger: 'blink', type: 'toggle_direction' }, { trigger: '' }],
    [{ trigger: 'blink' }, { trigger: expect.stringContaining('only acts on a blink trigger') }],
    [{ trigger: 'wink' }, { trigger: expect.stringContaining('this says “wink”') }],
  ];
  for (const [animation, expected] of cases) {
    const manifest = {
      ...faceTracking,
      triggers: { a: { binding: 'event' }, off: { binding: 'none' } },
      assets: { hat: { type: 'model3d', animation } },
    };
    // Cuts the shared prefix, so "animation:hat:when" is compared as "when".
    const byPart = Object.entries(reasons(manifest)).map(([id, reason]) => [
      id.replace('animation:hat:', ''),
      reason,
    ]);
    expect(Object.fromEntries(byPart)).toEqual(expected);
  }
});

test('only the main script of a game runs', () => {
  // The second script has spaces around its handler's name, which must still be found, and a local
  // function, which must not be listed.
  const scripts = {
    'scripts/main.lua': 'function onTap() end\nfunction onFaceLost() end\nfunction onPause() end',
    'scripts/two.lua': ' function onTap () end\nlocal function onStart() end',
  };
  const game = { type: 'Game', game: {} };
  expect(reasons(game, scripts)).toEqual({
    'script:scripts/main.lua:onTap': '',
    'script:scripts/main.lua:onFaceLost': expect.stringContaining('Face tracking is off'),
    'script:scripts/main.lua:onPause': '',
    'script:scripts/two.lua:onTap': expect.stringContaining('Only scripts/main.lua is loaded'),
  });
  expect(reasons({}, scripts)['script:scripts/main.lua:onTap']).toContain('is not a game');
  // With no script files at all, a game gets a single entry that names the file it expects.
  expect(reasons(game)).toEqual({
    'script:missing': expect.stringContaining('names scripts/main.lua as its script'),
  });
  // "é" takes two bytes in UTF-8, so 262,144 of them fill exactly 512 KiB and the 23 characters
  // before them go over. A limit counted in characters would see only about half of that and let
  // it pass.
  const long = { 'scripts/main.lua': `function onTap() end --${'é'.repeat(262_144)}` };
  expect(reasons(game, long)['script:scripts/main.lua:onTap']).toContain('over 512 KiB');
});

test('content that tracking hides is listed by what it follows', () => {
  // The prop has no anchor and the picture is no model, so neither may appear. The crown is in the
  // game world too, but its head anchor makes it follow the face.
  const assets = {
    onHand: { type: 'model3d', handAnchor: {} },
    prop: { type: 'model3d', gameWorld: true },
    crown: { type: 'model3d', gameWorld: true, headAnchor: {} },
    picture: { type: 'texture' },
  };
  const entries = collect({ assets, metadata: { faceMask: {}, handSurface: {} } });
  expect(entries.map(({ id, owner }) => [id, owner.label])).toEqual([
    ['tracking:face', 'Crown, Face mask'],
    ['tracking:hand', 'On Hand, Hand surface'],
  ]);
  // A hand surface that is turned off hides nothing, and the handUVRequired flag alone doesn't
  // either.
  const hidden = { handUVRequired: true, handSurface: { enabled: false } };
  expect(collect({ metadata: hidden })).toEqual([]);
});

test('malformed manifests give entries, never exceptions', () => {
  // One value for each wrong shape: null, number, string, list and empty object. They are tried as
  // whole top-level members first, then deeper inside passes and models.
  const odd = [null, 7, 'x', [], {}];
  for (const value of odd) {
    for (const member of ['assets', 'chain', 'triggers', 'metadata', 'game', 'uniforms', 'type']) {
      expect(() => collect({ [member]: value })).not.toThrow();
    }
    expect(() =>
      collect({ chain: { passes: [{ triggers: odd, uniforms: odd, id: value }] } }),
    ).not.toThrow();
    const model = {
      type: 'model3d',
      material: { a: value },
      animation: { when: value, clip: value },
    };
    expect(() => collect({ assets: { a: model, b: value } })).not.toThrow();
  }
});
