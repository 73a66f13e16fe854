/*
 * Checks the beauty settings on their way between three forms: the editor's state, the manifest's
 * block and the list of operations for the engine. Most cases start from the default state or from
 * `edited`, write it, and often read it back to see what survives. The rest pin down what a
 * switched-off block, a merge and uncontrolled artwork do, and that the tables of keys and colours
 * keep their order.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { beautyReshapeKeys } from '../../document/package/beautyContract';
import {
  applyBeautyEnabledFlag,
  beautyFromManifest,
  beautyToManifest,
  mergeBeautyFromManifest,
  writeBeautyToManifest,
} from './beautySettings';
import { type BeautyState, defaultBeautyState, isBeautyNeutral } from './beautyState';
import { blushPalette, eyebrowPalette, eyeshadowPalette, lipstickPalette } from './makeupPalettes';
import { defaultMakeupLayer, type MakeupLayer, type MakeupPresetId } from './makeupPresets';
import { nativeBeautyOps } from './nativeBeautyOps';
import { reshapeKeys } from './reshapeParameters';

const start = defaultBeautyState();

/**
 * Starts from the default layer, not from what the state holds for that preset, so a test names
 * just what differs from a plain switched-on layer.
 */
function withMakeup(id: MakeupPresetId, change: Partial<MakeupLayer>): BeautyState {
  const layer = { ...defaultMakeupLayer(), enabled: true, ...change };
  return { ...start, makeup: { ...start.makeup, [id]: layer } };
}

/**
 * The values sit on both sides of the limits: smoothing 1.5 is above the range, teeth 0.0001 and
 * lip 0.00005 are too small to be written, and freckles 0.0002 is just large enough.
 */
const edited: BeautyState = {
  ...withMakeup('eyebrows', { tint: '#804040', colourIndex: -1, style: 1.7 }),
  skin: { ...start.skin, smoothing: 1.5, teeth: 0.0001, freckles: 0.0002, foundation: 0.4 },
  eyes: { enabled: true, colour: '#ff0000', intensity: 1 },
  reshape: { ...start.reshape, nose: -0.5, eye: 1.3, lip: 0.00005 },
};

test('only what is set is written, in the block’s order', () => {
  const block = beautyToManifest(edited);
  // Compared as text because `toEqual` ignores the order of keys. Reshape values come in the order
  // of the key table, eye before nose, and keep 1.3, while smoothing is cut to 1. The eyebrow's
  // colour 4 is the palette's `#734d40`, the entry nearest to the tint `#804040`.
  expect(JSON.stringify(block)).toBe(
    JSON.stringify({
      skinSmoothing: 1,
      freckles: 0.0002,
      foundation: { coverage: 0.4, rgb: [217 / 255, 179 / 255, 153 / 255] },
      reshape: { eye: 1.3, nose: -0.5 },
      eyeColor: { intensity: 1, rgb: [1, 0, 0] },
      eyebrow: { style: 1, color: 4, rgba: [128 / 255, 64 / 255, 64 / 255, 1], intensity: 0.5 },
    }),
  );
  const read = beautyFromManifest(block);
  // What the writing cut off doesn't come back: smoothing is 1 instead of 1.5, and teeth 0 instead
  // of 0.0001.
  expect(read.skin).toEqual({ ...edited.skin, smoothing: 1, teeth: 0 });
  expect(read.eyes).toEqual(edited.eyes);
  expect(read.makeup.eyebrows).toEqual({ ...edited.makeup.eyebrows, style: 1 });
  // Writing what was read must change nothing more, or a filter would drift with each opening and
  // saving.
  expect(beautyToManifest(read)).toEqual(block);
  // A style may also be stored by name; `matte` is found at place 1.
  expect(beautyFromManifest({ lipstick: { style: 'matte' } }).makeup.lipstick.style).toBe(1);
});

// Each finish writes under a key of its own. Index 99 lies outside the palette, so the liner gets
// the first colour, `#e65757`, which is 230, 87, 87.
test.each<[string, Partial<MakeupLayer>, object]>([
  ['a palette colour', { colourIndex: 3 }, { lipstick: { style: 0, color: 3, intensity: 0.5 } }],
  ['gloss', { finish: 'gloss', intensity: 0.7 }, { lipGloss: { intensity: 0.7 } }],
  [
    'a liner of no known colour',
    { finish: 'liner', colourIndex: 99 },
    { lipLiner: { intensity: 0.5, rgba: [230 / 255, 87 / 255, 87 / 255, 1] } },
  ],
])('lipstick with %s', (_name, change, block) => {
  expect(beautyToManifest(withMakeup('lipstick', change))).toEqual(block);
  // For the liner this goes through a tint: the colour is read from `rgba`, not from an index, and
  // still yields the same block.
  expect(beautyToManifest(beautyFromManifest(block))).toEqual(block);
});

test('malformed settings keep their defaults, and lipstick goes before gloss', () => {
  expect(
    beautyFromManifest({ skinSmoothing: 'x', eyeColor: { rgb: ['a', 1, 2] }, reshape: [] }),
  ).toEqual(start);
  // An empty lipstick entry is enough to switch the layer on with its defaults, and the gloss
  // beside it is then ignored, its intensity 1 included.
  const both = beautyFromManifest({ lipstick: {}, lipGloss: { intensity: 1 } });
  expect(both.makeup.lipstick).toEqual({ ...defaultMakeupLayer(), enabled: true });
});

test('a switched-off block stays off, and goes when nothing is set', () => {
  const manifest = {
    metadata: { beauty: { enabled: false }, other: 1 },
  } as unknown as FilterManifest;
  const written = writeBeautyToManifest(manifest, edited);
  expect(Object.entries(written.metadata?.beauty ?? {}).at(-1)).toEqual(['enabled', false]);
  expect(applyBeautyEnabledFlag(edited, written).compare).toBe('off');
  // `toBe` asks for the very same object: without a switched-off block, no copy is made.
  expect(applyBeautyEnabledFlag(edited, null)).toBe(edited);
  // With nothing set, the whole block goes, its `enabled: false` included, while other metadata
  // stays.
  expect(writeBeautyToManifest(written, start).metadata).toEqual({ other: 1 });
});

test('the engine list is complete, and bare when compared away', () => {
  const ops = nativeBeautyOps({ ...edited, reshapeEngine: 1 });
  // Settings at zero have their entries too, so positions are fixed: reshape id 2 at 11, the eyes
  // at 54, the five makeup layers from 55 to 59.
  expect(ops).toHaveLength(60);
  expect(ops[0]).toEqual({ t: 'skin_smoothing', v: 1 });
  expect(ops[8]).toEqual({ t: 'reshape_engine', v: 1 });
  expect(ops[11]).toEqual({ t: 'reshape', id: 2, v: 1.3 });
  expect(ops[54]).toEqual({ t: 'eye', r: 1, g: 0, b: 0, i: 1 });
  expect(ops.slice(55).map((op) => op.t === 'makeup' && op.layer)).toEqual([3, 1, 0, 2, 4]);
  expect(ops[59]).toMatchObject({ style: 1, r: 128 / 255, i: 0.5 });

  const bare = nativeBeautyOps({ ...edited, compare: 'off' });
  // Takes an operation's `i` where it has one, else its `v`. An operation with neither adds
  // nothing to the list.
  const values = bare.flatMap((op) => ('i' in op ? op.i : 'v' in op ? op.v : []));
  // Comparing away zeroes the strengths instead of shortening the list. The one value left is a 2,
  // and `reshapeEngine` is unset here, unlike above.
  expect(values.filter((value) => value !== 0)).toEqual([2]);
  const gloss = nativeBeautyOps({ ...withMakeup('lipstick', { finish: 'gloss' }), compare: 'off' });
  expect(gloss[57]).toMatchObject({ layer: 0, style: 5, i: 0 });
});

test('neutral means nothing is switched on', () => {
  expect(isBeautyNeutral(start)).toBe(true);
  // The switch counts, not the strength: lenses or blush at intensity 0 are still not neutral.
  expect(isBeautyNeutral({ ...start, eyes: { ...start.eyes, enabled: true, intensity: 0 } })).toBe(
    false,
  );
  expect(isBeautyNeutral(withMakeup('blush', { intensity: 0 }))).toBe(false);
});

test('the tables agree with the contract and the palettes with their colours', () => {
  expect(reshapeKeys).toEqual([...beautyReshapeKeys]);
  // Joined in order, since a manifest stores a palette colour by its index. Moving an entry would
  // recolour saved filters, and fails here.
  const hexes = [lipstickPalette, eyeshadowPalette, blushPalette, eyebrowPalette].map((palette) =>
    palette.map(({ hex }) => hex.slice(1)).join(' '),
  );
  expect(hexes).toEqual([
    'e65757 f094a8 f5bda8 c75c7a f59475 a8475c e0808a d16b5c c77585 9e5775',
    '332626 997359 cca680 805973 66808c b38c99 8c664d 594066',
    'f29999 e6808c d98c73 bf7380 ebb3a6 cc6673',
    '261a14 594033 805940 a68059 734d40 4d4040',
  ]);
});

test('artwork without controls outlives an edit for as long as its layer does', () => {
  const artwork = { asset: 'lashes.png', groom: { curl: 1 } };
  const beauty = { eyelash: { style: 1, ...artwork }, lipMaterial: { gloss: 1 }, other: 1 };
  const manifest = { metadata: { beauty } } as unknown as FilterManifest;
  const write = (state: BeautyState) => writeBeautyToManifest(manifest, state).metadata?.beauty;
  const state = beautyFromManifest(beauty);
  const smoothed = { ...state, skin: { ...state.skin, smoothing: 0.3 } };
  // `other` under `beauty` is gone because the block is rebuilt from the state. The lashes gain
  // the default intensity 0.5 but keep asset and groom.
  expect(write(smoothed)).toEqual({
    skinSmoothing: 0.3,
    eyelash: { style: 1, intensity: 0.5, ...artwork },
    lipMaterial: { gloss: 1 },
  });
  // With the lashes off, their artwork goes too. The lip material stays, though no setting is
  // left, until a lipstick is written.
  expect(write(start)).toEqual({ lipMaterial: { gloss: 1 } });
  expect(write(withMakeup('lipstick', {}))).not.toHaveProperty('lipMaterial');
});

test('a block from elsewhere is taken whole; what is off in it keeps its look', () => {
  const lenses = { enabled: true, colour: '#ff0000', intensity: 0.9 };
  const previous: BeautyState = {
    ...withMakeup('blush', { intensity: 0.8, colourIndex: 3 }),
    eyes: lenses,
    compare: 'off',
    reshapeEngine: 1,
  };
  const merged = mergeBeautyFromManifest(previous, { lipstick: { intensity: 0.2 } });
  expect(merged).toMatchObject({ compare: 'off', reshapeEngine: 1 });
  expect(merged.makeup.lipstick).toMatchObject({ enabled: true, intensity: 0.2 });
  // Off, but with its intensity 0.8 and colour 3 still there for when it is switched on again.
  expect(merged.makeup.blush).toEqual({ ...previous.makeup.blush, enabled: false });
  expect(merged.eyes).toEqual({ ...lenses, enabled: false });
  const green = { intensity: 0.4, rgb: [0, 1, 0] };
  expect(mergeBeautyFromManifest(previous, { eyeColor: green }).eyes).toEqual({
    enabled: true,
    colour: '#00ff00',
    intensity: 0.4,
  });
});
