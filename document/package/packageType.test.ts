/*
 * Pins down how a package's type is read from text, detected from content and resolved between the
 * two. Beauty effects get extra cases: a block that keeps the contract and stands alone is
 * detected as beauty_effect, while one that breaks it or sits beside a pass becomes an effect. The
 * contract's reasons and the version stamp on export are then checked on their own. Small helpers
 * build the manifests, so a row shows little more than what decides its result.
 */
import { describe, expect, it } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { beautyContractViolations } from './beautyContract';
import { stampBeautyEffectVersion } from './beautyEffectVersion';
import {
  detectPackageType,
  normalisePackageType,
  packageTypeInfo,
  packageTypeOptions,
  resolvePackageType,
  withPackageType,
} from './packageType';

const video = { type: 'video', uniformName: 'inputImageTexture' } as const;
/**
 * Its shader returns the input unchanged, so it says nothing about the content: the declared type
 * filter stands with it, and without a type the result is effect.
 */
const passthrough = {
  id: 'passthrough',
  inputs: [video],
  shader: 'void main() {\n  fragColor = texture(inputImageTexture, textureCoordinate);\n}',
};
const pass = { id: 'p', inputs: [video], shader: 'void main() { fragColor = vec4(1.0); }' };
/**
 * Takes loose objects and casts them, so rows can hold incomplete passes such as an input without
 * a type.
 */
const passes = (...list: object[]) => ({ chain: { passes: list } }) as FilterManifest;
/**
 * The rest is spread last at the top level: passes add a chain beside the block, but a rest with
 * its own metadata would replace the beauty block.
 */
const beauty = (block: object, rest: object = {}) =>
  ({ metadata: { beauty: block }, ...rest }) as FilterManifest;

// Case, outer spaces and the separator between words make no difference. The name "constructor" is
// there because a plain object lookup would find the inherited member instead of undefined.
it.each([
  ['Beauty Effect', 'beauty_effect'],
  [' BEAUTY-effect ', 'beauty_effect'],
  ['beautyeffect', 'beauty_effect'],
  ['AR effect', 'effect'],
  ['Game', 'game'],
  ['constructor', undefined],
  ['', undefined],
  [undefined, undefined],
])('normalisePackageType(%j) gives %j', (text, type) => {
  expect(normalisePackageType(text)).toBe(type);
});

describe('detectPackageType', () => {
  // Most rows add one feature to the plain pass, which alone gives filter, so a changed result
  // comes from that feature. Switched-off or empty features must not count: a disabled face mask
  // and empty triggers stay filter, and so does a beauty block holding just its enabled flag.
  // Malformed members must give a type rather than throw.
  it.each<[string, FilterManifest, string]>([
    ['a plain pass', passes(pass), 'filter'],
    ['an input without a type', passes({ ...pass, inputs: [{}] }), 'filter'],
    ['a sequence input', passes({ ...pass, inputs: [{ type: 'sequence' }] }), 'effect'],
    ['a disabled pass', passes({ ...pass, enabled: false }), 'effect'],
    ['only the passthrough pass', { type: 'filter', ...passes(passthrough) }, 'filter'],
    ['only the passthrough pass, no type', passes(passthrough), 'effect'],
    ['a LUT', { assets: { l: { type: 'lut' } } }, 'filter'],
    ['a model', { assets: { m: { type: 'model3d' } }, ...passes(pass) }, 'effect'],
    ['a declared game', { type: 'Game', ...passes(pass) }, 'game'],
    ['a face mask', { metadata: { faceMask: {} }, ...passes(pass) }, 'effect'],
    [
      'a face mask that is off',
      { metadata: { faceMask: { enabled: false } }, ...passes(pass) },
      'filter',
    ],
    ['a blurred background', { metadata: { backgroundSegmentation: { mode: 'blur' } } }, 'effect'],
    ['a hand occluder', { metadata: { handOcclusionRequired: true }, ...passes(pass) }, 'effect'],
    ['empty triggers', { triggers: {}, ...passes(pass) }, 'filter'],
    ['beauty alone', beauty({ skinSmoothing: 0.4 }), 'beauty_effect'],
    ['beauty outside the contract', beauty({ skinSmoothing: 1.4 }), 'effect'],
    ['beauty and a pass', beauty({ skinSmoothing: 0.4 }, passes(pass)), 'effect'],
    ['an empty beauty block', beauty({ enabled: true }, { type: 'filter' }), 'filter'],
    [
      'malformed members',
      { assets: null, layers: 3, chain: { passes: [null, 1] } } as never,
      'effect',
    ],
  ])('%s', (_what, manifest, type) => {
    expect(detectPackageType(manifest)).toBe(type);
  });
});

it('follows the content until the author picks a type', () => {
  // With studioTypeAuto set, the declared text is passed over and the single plain pass decides.
  // toEqual ignores undefined members, so a chosen member without a value would still pass here.
  const automatic = { type: 'game-show', metadata: { studioTypeAuto: true }, ...passes(pass) };
  expect(packageTypeInfo(automatic)).toEqual({
    type: 'filter',
    detected: 'filter',
    mismatch: false,
  });
  expect(resolvePackageType(automatic)).toBe('filter');

  // Without the automatic flag the declared type wins, even though the content is that of a
  // filter; the disagreement shows as a mismatch.
  const picked = { type: 'effect', ...passes(pass) };
  expect(packageTypeInfo(picked)).toMatchObject({
    type: 'effect',
    chosen: 'effect',
    mismatch: true,
  });
  expect(withPackageType(picked, 'Beauty Effect').type).toBe('beauty_effect');
  // An unknown type is kept, only trimmed, and an unknown second argument doesn't displace it.
  expect(resolvePackageType({ type: ' hologram ' }, 'nonsense')).toBe('hologram');
});

it('offers a rare type only where the manifest has it', () => {
  expect(packageTypeOptions('effect').map(({ value }) => value)).toEqual([
    'filter',
    'effect',
    'beauty_effect',
  ]);
  // The rare type follows the three usual ones, hence index 3.
  expect(packageTypeOptions('game')[3]).toEqual({ value: 'game', label: 'Game' });
});

// The list is compared whole, so an extra reason fails as much as a missing one. Values without a
// reason are therefore checked too: smile at -1 lies on the allowed edge, and lipstick may have
// intensity 1.8 where eyeshadow may not. Metadata reasons come before those of the block, and
// within one control the order needn't follow its keys: foundation names its tint before its
// style.
it('beautyContractViolations gives the reasons in the order of the block', () => {
  const manifest = {
    metadata: {
      beautyEngine: 'other',
      editableBeautyControls: 'yes',
      parameters: [{ name: 'beauty.lip' }],
      beauty: {
        enabled: false,
        freckles: '1',
        eyeColor: { intensity: 1, rgb: [0, 0, 0], alpha: 1 },
        reshape: { lip: 2, constructor: 0, smile: -1 },
        lipstick: { intensity: 1.8, rgba: [0, 0, 0, 0.5] },
        eyeshadow: { intensity: 1.8, glow: 1, color: 7 },
        eyelash: { color: 1, rgba: [0, 0, 0], groom: {}, asset: 'a' },
        eyebrow: { style: 2 },
        foundation: { style: 0, rgba: [2, 0, 0] },
        lipMaterial: {},
        glitter: 1,
      },
    },
  };
  expect(beautyContractViolations(manifest)).toEqual([
    'beautyEngine "other" (only the built-in engine is allowed)',
    'editableBeautyControls must be true or false',
    'parameter names starting with "beauty." are reserved for the SDK',
    'the Beauty layer is switched off',
    'freckles must be 0..1',
    'eye colour needs exactly an intensity and an RGB colour',
    'reshape "lip" is outside -1..1',
    'reshape "constructor" is not supported',
    'lipstick tint alpha must be 1',
    'eyeshadow.glow is not supported',
    'eyeshadow intensity is out of range',
    'eyeshadow colour index is out of range',
    'eyelash takes no palette colour',
    'eyelash takes no tint',
    'foundation tint needs 3 or 4 components in 0..1',
    'foundation style is not one the contract knows',
    'lipstick and lip material cannot both be set',
    '"glitter" is not a beauty_effect control',
  ]);
  // A missing block ends in this one reason, with nothing about its controls.
  expect(beautyContractViolations({})).toEqual(['there is no beauty block']);
});

// The first row loses the enabled flag and the empty chain, gains the version and keeps the
// spelling of its type. The others must come out untouched: a type written as one word, a lut, a
// layer with a texture, or no beauty block.
it.each<[string, object, object]>([
  [
    'a plain beauty effect',
    { type: 'Beauty Effect', metadata: { beauty: { enabled: true } }, chain: { passes: [] } },
    { type: 'Beauty Effect', metadata: { beauty: {} }, beautyEffectVersion: 1 },
  ],
  ...[
    { type: 'beautyeffect', metadata: { beauty: {} } },
    { type: 'beauty_effect', metadata: { beauty: {} }, lut: {} },
    { type: 'beauty_effect', metadata: { beauty: {} }, layers: [{ texture: 'a.png' }] },
    { type: 'beauty_effect', metadata: {} },
  ].map((manifest): [string, object, object] => [JSON.stringify(manifest), manifest, manifest]),
])('stampBeautyEffectVersion: %s', (_what, manifest, expected) => {
  // Stamping edits its argument in place. In the untouched rows the input and the expected value
  // are one object, so without the clone they would match whatever the stamp did.
  const exported = structuredClone(manifest) as Record<string, unknown>;
  stampBeautyEffectVersion(exported);
  expect(exported).toEqual(expected);
});
