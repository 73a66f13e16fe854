/*
 * Writes drafts into a manifest and checks what comes out: the pass or face mask entry, the
 * shader's path and asset, and the names chosen to avoid clashes. The fixtures are shared by all
 * tests, so a written manifest is passed on by hand where a test needs a second step. Hair takes
 * one step more than the other places, because setHair builds its pass from the stored settings.
 * The last tests feed the result to the layer stack, the package builder and the export rules, to
 * show that these accept it.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { addManifestAssetEntries } from '../../document/manifest/assetEntries';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import { setHair } from '../../document/manifest/hair';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import type { ProjectAsset } from '../../document/projectRecord';
import { validateExport } from '../../document/rules/validateExport';
import { buildLayerStack } from '../../document/stack/layerStack';
import { findStarterShader } from '../starters/starterShaders';
import { listShaderFiles } from '../workspace/listShaderFiles';
import { draftFromStarter, starterValueToDraftValue } from './createShaderDraft';
import { newInputSlot } from './draftAssets';
import type { ShaderDraft, ShaderPlacement } from './shaderDraft';
import {
  nextPassOrder,
  uniquePassId,
  uniqueShaderBase,
  writeShaderDraft,
} from './writeShaderDraft';

const bytes = new Uint8Array([137, 80, 78, 71]);
const model: ProjectAsset = { id: 'm', type: 'model', name: 'hat.glb', data: bytes, metadata: {} };
const picture: ProjectAsset = {
  id: 'p',
  type: 'texture',
  name: 'hat.png',
  data: bytes,
  metadata: {},
};
const clip: ProjectAsset = {
  id: 'c',
  type: 'sequence',
  name: 'wave (2 frames)',
  originalPath: 'assets/wave',
  frames: [bytes, bytes],
  frameCount: 2,
  // As imported clips are.
  loop: false,
  metadata: {},
};
/**
 * The order matters: hat.glb comes first and takes the key hat, so hat.png gets hat_2.
 */
const files = [model, picture, clip];
const manifest = addManifestAssetEntries(defaultManifest, files);

function draftFrom(starterId: string, attach: ShaderPlacement, more: Partial<ShaderDraft> = {}) {
  return { ...draftFromStarter(findStarterShader(starterId)!, attach), ...more };
}

/**
 * Just for manifests that have passes, as the assertions hide a missing chain from the compiler.
 */
const lastPass = ({ chain }: FilterManifest) => chain!.passes!.at(-1)!;
/**
 * The clip comes before the picture, the reverse of their order in files, so a test can tell the
 * arranged order from the order of the assets.
 */
const slots = [clip, picture].map(newInputSlot);

test('a pass reads its files under their own keys, in the order arranged', () => {
  const draft = draftFrom('t16', 'camera', {
    inputs: slots,
    resources: { fb: true, depth: true, hist: true },
    history: { delayFrames: 9 },
  });
  const written = writeShaderDraft(draft, manifest, files);
  const pass = lastPass(written.manifest);
  // Compares the order of the keys too. A camera pass has no after3D key, unlike the post pass
  // further down.
  expect(Object.keys(pass)).toEqual([
    'id',
    'inputs',
    'uniforms',
    'enableFeedback',
    'shaderFile',
    'name',
    'order',
  ]);
  // Inputs without a source show their type alone. The delayed frame adds no input here; it shows
  // up in the metadata as the delay of 9 frames.
  expect(pass.inputs?.map(({ type, source = '' }) => `${type} ${source}`.trim())).toEqual([
    'video',
    'feedback',
    'sequence wave (2 frames)',
    'asset hat_2',
    'depth_mask',
  ]);
  expect(written).toMatchObject({
    path: 'shaders/motion_trails.frag',
    passId: 'motion_trails',
    asset: { name: 'motion_trails.frag', type: 'shader' },
    manifest: { metadata: { temporalEffectsRequired: true, frameDelayCount: 9 } },
  });
});

test('files and passes are counted by themselves, whatever the case', () => {
  const taken = ['Shaders/Glow.frag', 'shaders/glow_2.frag'].map((originalPath) => ({
    ...picture,
    originalPath,
  }));
  // Glow.frag and glow_2.frag are both taken when case is ignored, so the next free number is 3.
  expect(uniqueShaderBase('Glow', taken)).toBe('glow_3');
  const draft = draftFrom('t8', 'post', { name: 'Screen glow', file: 'glow' });
  const first = writeShaderDraft(draft, manifest, taken);
  // The second write gets the manifest of the first but no assets. So the pass id has to move on
  // to screen_glow_2, while the file name glow is free again.
  const second = writeShaderDraft(draft, first.manifest, []);
  expect([first.passId, second.passId]).toEqual(['screen_glow', 'screen_glow_2']);
  // The assistant knows files and passes by their names alone.
  expect(uniquePassId('Halo', { assets: { halo: { type: 'texture' } } })).toBe('halo_2');
  expect([first.path, second.path]).toEqual(['shaders/glow_3.frag', 'shaders/glow.frag']);
  expect(lastPass(second.manifest)).toMatchObject({ after3D: true, name: 'Screen glow' });
  // The next order is one more than the highest, 3 + 1 = 4, and not the number of passes. A pass
  // without an order doesn't disturb that, and no passes at all give 0.
  const passes = [{ id: 'a', order: 0 }, { id: 'b', order: 3 }, { id: 'c' }];
  expect([nextPassOrder({ chain: { passes } }), nextPassOrder({})]).toEqual([4, 0]);
});

test('no pass of the author’s takes the id of one that Studio makes anew', () => {
  const written = writeShaderDraft(draftFrom('t12', 'camera', { name: 'Hair' }), manifest, files);
  // Setting a tint and then clearing it makes Studio add and remove its own hair pass. The
  // author's pass, named Hair as well, has to come through unchanged.
  const recoloured = setHair(setHair(written.manifest, { mode: 'tint' }), null);
  expect(recoloured.chain?.passes).toContainEqual(lastPass(written.manifest));
});

test('a mask shader keeps what it does not know, and asks for the contract that its inputs need', () => {
  const colour = starterValueToDraftValue({ name: 'Colour', kind: 'colour', display: '#4CC2FF' });
  const draft = draftFrom('t0', 'mask', { values: [colour] });
  // Replaces the whole metadata, so the mask starts with just these two fields. The blend mode has
  // to survive, while the old inline shader has to give way to the shader file.
  const earlier = { metadata: { faceMask: { blendMode: 'screen', fragmentShader: 'old' } } };
  const plain = writeShaderDraft(draft, { ...manifest, ...earlier }, files, picture).manifest;
  // The colour is stored as fractions rounded to three places: 4C is 76, and 76 / 255 gives 0.298;
  // C2 is 194 and gives 0.761; FF gives 1.
  expect(plain.metadata?.faceMask).toEqual({
    blendMode: 'screen',
    enabled: true,
    shaderMode: 'shader',
    textureFile: 'hat.png',
    fragmentShaderFile: 'shaders/mask_passthrough.frag',
    contractVersion: 2,
    values: [
      {
        id: colour.id,
        symbol: 'colour',
        type: 'color',
        default: [0.298, 0.761, 1],
        displayName: 'Colour',
        appPublic: true,
        reactionDrivable: false,
      },
    ],
  });
  const gone = { ...slots[0]!, assetId: 'gone', fileName: 'gone.png' };
  // Seven slots go in. The one whose asset is gone is skipped, and of the other six the first
  // three are written, so numbering starts at the clip. Repeats of the same file are allowed.
  const many = [gone, ...slots, ...slots, ...slots];
  const wired = writeShaderDraft({ ...draft, inputs: many }, plain, files).manifest;
  expect(wired.metadata?.faceMask).toMatchObject({
    contractVersion: 3,
    inputs: [{ id: 'mask_input_1', type: 'sequence', source: 'wave' }, { source: 'hat.png' }, {}],
  });
  // In the order model, picture, clip. The clip's entry loops although it was imported with loop
  // false, and reading it more than once adds no further entries.
  expect(Object.values(wired.assets!).map(({ loop }) => loop)).toEqual([
    undefined,
    undefined,
    true,
  ]);
  // This draft brings no inputs, and writing it leaves the stored ones in place. The contract
  // version therefore stays at 3 instead of dropping back to 2.
  const again = writeShaderDraft(draft, wired, files).manifest.metadata?.faceMask;
  expect(again).toMatchObject({ contractVersion: 3, inputs: wired.metadata!.faceMask!.inputs });
});

test('a frame of an opened package’s clip can be read, though it has no entry yet', () => {
  // Its path lies inside the clip's folder, but the manifest was made from files, which doesn't
  // include it.
  const frame = { ...picture, id: 'f', name: 'f1.png', originalPath: 'assets/wave/f1.png' };
  const draft = draftFrom('t0', 'mask', { inputs: [newInputSlot(frame, 0)] });
  const { asset, manifest: wired } = writeShaderDraft(draft, manifest, [...files, frame], frame);
  // The shader's own asset has to be in the list as well, since the export check compares
  // references with the packaged files.
  const { manifest: built, assets } = buildKelvraPackage(wired, [...files, frame, asset]);
  const codes = validateExport(built, assets.keys()).blockers.map(({ code }) => code);
  expect(codes).not.toContain('ref.asset.unknown');
});

test('a hair shader keeps the camera and its own last frame', () => {
  const { manifest: described } = writeShaderDraft(draftFrom('t16', 'hair'), manifest, files);
  // Writing a hair draft stores its settings under metadata.hair; passing them to setHair is what
  // yields the pass with the id hair.
  const wired = setHair(described, described.metadata!.hair!);
  expect(lastPass(wired)).toMatchObject({
    id: 'hair',
    enableFeedback: true,
    inputs: [{ type: 'video' }, { type: 'feedback' }],
    uniforms: [{ name: 'decay' }],
  });
  // The second hair shader goes over the first. Its pass must not inherit the feedback flag or the
  // decay uniform.
  const next = writeShaderDraft(draftFrom('h0', 'hair'), wired, files).manifest;
  const pass = lastPass(setHair(next, next.metadata!.hair!));
  expect(pass).not.toHaveProperty('enableFeedback');
  expect(pass.uniforms?.map(({ name }) => name)).toEqual(['hairColour', 'amount']);
});

test('a written shader is said to run where it was offered', () => {
  for (const [place, words] of [
    ['bg', 'behind the person'],
    ['camera', 'on the camera picture'],
    ['post', 'over everything'],
  ] as const) {
    const written = writeShaderDraft(draftFrom('t14', place), manifest, files);
    const project = { manifest: written.manifest, assets: [...files, written.asset] };
    expect(listShaderFiles(project).map(({ attach }) => attach)).toEqual([place]);
    // The stack names a pass row by the pass id with "pass:" in front.
    const row = buildLayerStack(project.manifest).find(({ id }) => id === `pass:${written.passId}`);
    expect(row?.subtitle).toContain(words);
  }
});

test.each([
  ['t14', 'bg'],
  ['t21', 'camera'],
  ['t14', 'hair'],
  ['t9', 'post'],
  ['t3', 'mask'],
] as const)('a filter with starter %s at "%s" can be exported', (starter, attach) => {
  // Leaves the picture as the sole input. It is also passed to writeShaderDraft below, where it
  // serves as the mask's texture.
  const draft = draftFrom(starter, attach, { inputs: slots.slice(1) });
  const written = writeShaderDraft(draft, manifest, files, picture);
  const { hair } = written.manifest.metadata!;
  const wired = hair ? setHair(written.manifest, hair) : written.manifest;
  const findings = (edited: FilterManifest, assets: readonly ProjectAsset[]) => {
    const built = buildKelvraPackage(edited, assets);
    return validateExport(built.manifest, built.assets.keys()).issues.map(({ message }) => message);
  };
  // Measured against the unchanged manifest, so messages that the default filter already causes
  // don't count. The shader may neither add one nor remove one.
  expect(findings(wired, [...files, written.asset])).toEqual(findings(manifest, files));
});
