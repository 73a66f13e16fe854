/*
 * Builds backdrops and hair on small manifests, then inspects the metadata and the pass chain that
 * result. Both edits store their settings in the metadata and generate a pass from them, so the
 * tests check that the two stay in step. Many feed one result into the next call, because a
 * regenerated pass must keep what was added to it in between. Shaders are compared as text here
 * and are not compiled.
 */
import { expect, test } from 'vitest';
import {
  buildSegmentationShader,
  segmentationDefaults,
} from '../../shader/colour/segmentationShader';
import type { FilterManifest } from '../filterManifest';
import { sortPassesByOrder } from '../stack/sortPassesByOrder';
import {
  type BackgroundSegmentationConfig,
  bgSequencePassId,
  gradedShader,
  mergeSegmentationConfig,
  setBackdrop,
} from './backdrop';
import { passthroughPass } from './defaultManifest';
import { changeHair, type HairConfig, setHair } from './hair';

/**
 * Both logo files shorten to `logo`, and the model holds that key, so a lookup by bare name would
 * hand the backdrop a 3D model.
 */
const manifest: FilterManifest = {
  chain: { passes: [{ id: 'a' }] },
  assets: {
    logo: { type: 'model3d', file: 'logo.glb' },
    logo_2: { type: 'image', file: 'logo.png' },
  },
};
const ids = (edited: FilterManifest) => edited.chain?.passes?.map(({ id }) => id);
const backdropPass = (config: BackgroundSegmentationConfig) =>
  setBackdrop(manifest, config).chain!.passes![0]!;

// The texts show how settings reach the shader: no strength gives radius 15, 15.5 rounds to 16,
// and 0.6 and -4 are raised to 2. Edge softness 0 falls back to 0.15. A picture or shader that is
// missing, blank or not text leaves the camera as it is.
test.each([
  [{ mode: 'blur' }, ['-15.0', '15.0', '0.5 - 0.15']],
  [{ mode: 'blur', blurStrength: 0.6 }, ['<= 2.0']],
  [{ mode: 'blur', blurStrength: 15.5 }, ['<= 16.0']],
  [{ mode: 'blur', blurStrength: -4 }, ['<= 2.0']],
  [{ mode: 'blur', edgeSoftness: 1 }, ['0.5 + 1.0']],
  [{ mode: 'blur', edgeSoftness: 0 }, ['0.5 + 0.15']],
  [{ mode: 'replace' }, [passthroughPass.shader!]],
  [{ mode: 'replace', backgroundImage: 7 as unknown as string }, [passthroughPass.shader!]],
  [{ mode: 'custom', customShader: ' ' }, [passthroughPass.shader!]],
] as const)('the backdrop %o is drawn by a shader of its own', (config, texts) => {
  for (const text of texts) expect(backdropPass(config).shader).toContain(text);
});

// `sky`, `fire` and `warm` are not declared in the manifest, so their keys come from the
// reference, without folder and extension.
test.each([
  [
    { mode: 'replace', backgroundImage: 'assets/sky.png' },
    { type: 'asset', source: 'sky' },
  ],
  [
    { mode: 'replace', backgroundImage: 'assets/logo.png' },
    { type: 'asset', source: 'logo_2' },
  ],
  [
    { mode: 'replaceSequence', backgroundSequence: 'fire' },
    { type: 'sequence', source: 'fire' },
  ],
  [
    { mode: 'custom', customShader: 'lutTexture', lutAsset: 'assets/warm.cube' },
    { type: 'asset', uniformName: 'lutTexture', source: 'warm' },
  ],
] as const)('the backdrop %o reads its file by key', (config, input) => {
  // The camera is always the first input; the backdrop's own file comes second.
  expect(backdropPass(config).inputs?.[1]).toMatchObject(input);
});

test('a grade that was generated into the paint can be taken out of it again', () => {
  const grade = {
    mode: 'custom',
    lutAsset: 'warm.cube',
    lutOptions: {},
    presetOptions: {},
  } as const;
  // The same paint is generated twice, once plain and once with the colour table folded in.
  const painted = { ...grade, customShader: buildSegmentationShader(segmentationDefaults).shader };
  const graded = { ...grade, customShader: gradedShader(grade)! };
  const pass = (config: BackgroundSegmentationConfig) => backdropPass(config).shader;
  // Whichever text is stored, `lutCombine` alone decides which one runs.
  for (const made of [painted, graded]) {
    expect(pass({ ...made, lutCombine: true })).toBe(graded.customShader);
    expect(pass({ ...made, lutCombine: false })).toBe(painted.customShader);
  }
  // The plain paint does not sample the table, so the camera remains its only input.
  expect(backdropPass(painted).inputs).toHaveLength(1);
});

test('block, flags and pass go together', () => {
  const on = setBackdrop(manifest, { enabled: true, mode: 'blur' });
  expect(ids(on)).toEqual(['background_segmentation', 'a']);
  expect(on.metadata).toMatchObject({
    backgroundSegmentationRequired: true,
    compositesOwnBackground: true,
  });
  // A shader that paints the full frame needs no person mask, so the flag turns false although the
  // backdrop is on.
  const alone = { enabled: true, mode: 'custom', fullFrame: true, customShader: 's' } as const;
  expect(setBackdrop(on, alone).metadata?.compositesOwnBackground).toBe(false);
  const off = setBackdrop(on, null);
  expect(off.metadata).toEqual({ backgroundSegmentationRequired: false });
  expect(off.chain).toEqual(manifest.chain);
  // Taking out the only pass would leave the chain empty, so the passthrough pass takes its place.
  expect(ids(setBackdrop(setBackdrop({}, { mode: 'blur' }), null))).toEqual(['passthrough']);
});

test('generated passes keep what the author tied to them, at the ends of the chain', () => {
  const glow = { name: 'glow', type: 'float', value: 0.4 } as const;
  const shader = 'uniform float glow;';
  // The list order and the `order` values disagree on purpose: sorted, `z` at -3 runs before `a`
  // at 7, and the generated passes must land outside both.
  const filter = {
    chain: {
      passes: [
        { id: 'a', order: 7 },
        { id: 'z', order: -3 },
      ],
    },
  };
  const hair = (edited: FilterManifest, more: HairConfig = {}) =>
    setHair(edited, { mode: 'shader', fragmentShader: shader, ...more });
  const custom = { mode: 'custom', customShader: shader } as const;
  const made = setBackdrop(hair(filter), custom);
  expect(sortPassesByOrder(made).map(({ pass }) => pass.id)).toEqual([
    'background_segmentation',
    'z',
    'a',
    'hair',
  ]);

  // The shaders declare `glow` but not `gone`, so only the first trigger may survive regeneration.
  const triggers = [{ uniform: 'glow' }, { uniform: 'gone' }];
  const driven = made.chain!.passes!.map((pass) => ({ ...pass, uniforms: [glow], triggers }));
  // Both passes are generated anew from manifests in which uniforms and triggers were added by
  // hand.
  const again = hair(setBackdrop({ ...made, chain: { passes: driven } }, custom), { colour: 1 });
  for (const id of ['hair', 'background_segmentation']) {
    const pass = again.chain!.passes!.find((other) => other.id === id);
    expect(pass).toMatchObject({ uniforms: [glow], triggers: [{ uniform: 'glow' }] });
  }
  // The blur shader has no `glow`, so the value and its trigger go with the old shader.
  const blurred = setBackdrop(again, { mode: 'blur' }).chain!.passes![0];
  expect(blurred).toMatchObject({ uniforms: [] });
  expect(blurred).not.toHaveProperty('triggers');
});

test("the pass that played an opened package's clip goes with the clip", () => {
  const opened = { chain: { passes: [{ id: bgSequencePassId }, { id: 'a' }] } };
  expect(ids(setBackdrop(opened, { mode: 'blur' }))).toEqual(['background_segmentation', 'a']);
  expect(ids(setBackdrop(opened, null))).toEqual(['a']);
  // Only a sequence backdrop still has a use for this pass.
  expect(ids(setBackdrop(opened, { mode: 'replaceSequence' }))).toContain(bgSequencePassId);
});

test('a patch of the backdrop block removes what it leaves empty', () => {
  const edited = setBackdrop(manifest, { mode: 'replace', backgroundImage: 'x' });
  // An undefined value in the patch clears the picture, and `enabled` is filled in because the
  // block did not say.
  expect(mergeSegmentationConfig(edited, { backgroundImage: undefined })).toEqual({
    mode: 'replace',
    enabled: true,
  });
});

test('a hair shader runs last and declares its uniforms once', () => {
  // The shader uses `mirrorInputX` without declaring it, so the pass has to supply the uniform.
  const shader = 'int x = mirrorInputX;';
  const config: HairConfig = { mode: 'shader', fragmentShader: shader, fragmentShaderFile: 'h' };
  const on = setHair(setBackdrop(manifest, { mode: 'blur' }), config);
  expect(ids(on)).toEqual(['background_segmentation', 'a', 'hair']);
  expect(on.chain?.passes?.[2]).toMatchObject({
    shader,
    shaderFile: 'h',
    inputs: [{ type: 'video' }],
    uniforms: [{ name: 'mirrorInputX' }],
  });
  // A uniform of the same name from the config replaces the supplied one; listing both would
  // declare it twice.
  const own = { name: 'mirrorInputX', type: 'int', value: 1 };
  const declared = setHair(on, { ...config, uniforms: [own] });
  expect(declared.chain?.passes?.at(-1)?.uniforms).toEqual([own]);
  expect(declared.metadata?.hairSegmentationRequired).toBe(true);

  // Colour mode needs no shader pass, so the hair pass leaves the chain.
  const coloured = setHair(declared, { mode: 'color' });
  expect(ids(coloured)).toEqual(['background_segmentation', 'a']);
  expect(setHair(declared, { ...config, enabled: false }).metadata).not.toHaveProperty('hair');
  // Unlike removing a backdrop, removing the hair puts no passthrough pass into an empty chain.
  expect(ids(setHair(setHair({}, config), null))).toEqual([]);
});

test('only its own switch takes hidden hair out of the filter', () => {
  const config = { mode: 'shader', fragmentShader: 'void main() {}' };
  const hidden = { metadata: { hair: { ...config, enabled: false } } };
  // Changing another setting keeps the hidden hair: its block stays, and its pass is written but
  // disabled.
  const edited = changeHair(hidden, { spread: 0.01 });
  expect(edited.metadata).toEqual({
    hair: { ...config, enabled: false, spread: 0.01 },
    hairSegmentationRequired: true,
  });
  expect(edited.chain?.passes?.at(-1)).toMatchObject({ id: 'hair', enabled: false });
  const shown = changeHair(edited, { enabled: true });
  expect(shown.chain?.passes?.at(-1)).not.toHaveProperty('enabled');
  // Here the patch itself says `enabled: false`, and that removes the block.
  expect(changeHair(shown, { enabled: false }).metadata).not.toHaveProperty('hair');
});
