/*
 * Checks how the files of a package turn into project assets and manifest entries, and that an
 * imported package can be built again. The cases feed small in-memory packages to the importer and
 * look at the entries it adds, the model settings it attaches, and the result of a full round
 * through build, encryption and import. One case tests the collector of referenced files directly.
 */
import { expect, it } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { defaultManifest } from '../manifest/defaultManifest';
import { validateExport } from '../rules/validateExport';
import { buildKelvraPackage } from './buildPackage';
import { importKelvraPackage } from './importPackage';
import { decryptKelvraPackage, encryptKelvraPackage } from './kelvraCodec';
import { manifestReferencedFiles } from './referencedFiles';

/**
 * Each file holds its own index as text, so the seventh path has the three bytes [6] and an asset
 * can be matched to its file.
 */
const contents = (manifest: FilterManifest, ...paths: string[]) => ({
  manifest,
  assets: new Map(paths.map((path, i) => [path, new TextEncoder().encode(`[${i}]`)])),
});

it('declares only the files that nothing names', () => {
  const manifest: FilterManifest = {
    assets: {
      rain: { type: 'sequence', folder: 'assets/rain/' },
      banana: { type: 'texture', file: 'assets/banana.png' },
    },
    metadata: { faceMask: { textureFile: 'mask.png' } },
  };
  const imported = importKelvraPackage(
    contents(
      manifest,
      'assets/logo.glb',
      'assets/logo.png',
      'assets/rain/frame000001.png',
      'assets/mask.png',
      'assets/ana.png',
      'assets/banana.png',
      'assets/fonts/ui.ttf',
      'assets/sky.kelvraenv',
      'scripts/main.lua',
      'other/logo.png',
    ),
  );
  // The frame lies in a declared sequence folder, mask.png and banana.png are named by the
  // manifest, and ana.png must not pass for banana.png. other/logo.png is absent because
  // assets/logo.png has already declared that name.
  expect(imported.injected).toEqual(['logo.glb', 'logo.png', 'ana.png', 'ui.ttf']);
  expect(imported.manifest.assets).toMatchObject({
    ...manifest.assets,
    logo: { type: 'model3d', file: 'logo.glb' },
    logo_2: { type: 'texture', file: 'assets/logo.png' },
    ana: { type: 'texture', file: 'assets/ana.png' },
    ui: { type: 'font', file: 'assets/fonts/ui.ttf' },
  });
  expect(imported.manifest.game).toBeUndefined();
  // The frame of the rain sequence comes in as a single texture; importing does not rebuild
  // sequences.
  expect(imported.assets.map(({ id, type }) => `${id} ${type}`).slice(0, 3)).toEqual([
    'asset_0 model',
    'asset_1 texture',
    'asset_2 texture',
  ]);
  expect(imported.assets[6]).toEqual({
    id: 'asset_6',
    type: 'font',
    name: 'ui.ttf',
    originalPath: 'assets/fonts/ui.ttf',
    data: new TextEncoder().encode('[6]'),
    metadata: { fileSize: 3 },
    visible: true,
  });
});

// Copying the manifest for every file would run into the time limit.
it('declares thousands of files at once', () => {
  const frames = Array.from({ length: 10_000 }, (_, i) => `assets/clip/${i}.png`);
  const { manifest } = importKelvraPackage(contents({}, ...frames));
  expect(Object.keys(manifest.assets!)).toHaveLength(frames.length);
});

it('reads the model settings of the manifest', () => {
  const entry = { type: 'model3d', file: 'head.glb', scale: 2, position: [1, 2, 3] as const };
  const model = importKelvraPackage(contents({ assets: { head: entry } }, 'assets/head.glb'))
    .assets[0]!;
  // One number for the scale fills all three axes, and the missing rotation becomes zeros.
  expect(model.transform).toEqual({ position: [1, 2, 3], rotation: [0, 0, 0], scale: [2, 2, 2] });
  // The file's bytes are the text [0], not a model, so there are no bones or chains to find.
  expect(model).toMatchObject({ rigBones: undefined, springChainsDetected: [] });
});

it('places a model by the entry of that very file', () => {
  const entry = { type: 'model3d', file: 'head.glb', position: [1, 2, 3] as const };
  const { assets } = importKelvraPackage(
    contents({ assets: { head: entry } }, 'assets/head.vrm', 'assets/head.glb'),
  );
  expect(assets.map(({ transform }) => transform?.position)).toEqual([undefined, [1, 2, 3]]);
});

it('a licence or a system file in a package does not keep it from being exported', () => {
  // The build throws without a metadata object, so one is set even though it is empty.
  const manifest = { ...defaultManifest, metadata: {} };
  const opened = contents(manifest, 'LICENSE.txt', 'assets/.DS_Store');
  const imported = importKelvraPackage(opened);
  expect(imported.injected).toEqual([]);
  const built = buildKelvraPackage(imported.manifest, imported.assets);
  // Undeclared does not mean dropped: both files still ship.
  expect(built.assets.size).toBe(2);
  expect(validateExport(built.manifest, built.assets.keys()).blockers).toEqual([]);
});

it('collects the files named outside the assets, in order', () => {
  // Holds values that must not count as files: null, a blank texture, shader source that ends like
  // a file name, and a text file. The upper-case extension of a.VERT does count.
  const manifest = {
    parameters: [{ file: 'p.png' }],
    layers: [null, { texture: ' ' }, { texture: 'l.png' }],
    shaders: { vertex: 'a.VERT', fragment: 'void main() {}\n// x.frag', fragment300: 'x.txt' },
    chain: { passes: [{ id: 'p', vertexShaderFile: 'v.vert', shaderFile: 'f.frag' }] },
    game: { script: 'scripts/main.lua' },
  } as unknown as FilterManifest;
  expect([...manifestReferencedFiles(manifest)]).toEqual([
    'scripts/main.lua',
    'f.frag',
    'v.vert',
    'a.VERT',
    'l.png',
    'p.png',
  ]);
  expect(manifestReferencedFiles({ chain: 1, layers: {} } as never).size).toBe(0);
});

it('a built package is the same after encryption, decryption, import and another build', async () => {
  const sequence = { type: 'sequence', folder: 'rain', frameCount: 2, fps: 24, loop: true };
  // An asset key named constructor also exists on the prototype of plain objects, which catches
  // lookups that ignore ownership. The unknown metadata has to survive the round as well.
  const manifest: FilterManifest = {
    name: 'Rain',
    metadata: { unknown: { kept: true } },
    assets: { rain: sequence, constructor: { type: 'texture', file: 'assets/10' } as never },
    chain: { passes: [{ id: 'p', shader: 'void main() {}' }] },
  };
  const frames = [new Uint8Array([1]), new Uint8Array([2])];
  const built = buildKelvraPackage(manifest, [
    { id: 'a', type: 'image', name: '10', data: new Uint8Array(5), metadata: {} },
    { id: 'b', type: 'sequence', name: 'rain', frames, metadata: {} },
  ]);
  const decoded = await decryptKelvraPackage(await encryptKelvraPackage(built));
  const imported = importKelvraPackage(decoded);
  expect(imported.injected).toEqual([]);
  const rebuilt = buildKelvraPackage(imported.manifest, imported.assets);
  // The frames come back as single files, yet the second build must put the same bytes under the
  // same paths.
  expect(rebuilt).toEqual(built);
  expect([...rebuilt.assets.keys()]).toEqual([...built.assets.keys()]);
});
