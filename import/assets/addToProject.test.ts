/*
 * Brings files into a project through addToProject and checks which key, path and settings they
 * end up with when a similar file is already there. By default a different file gets a key of its
 * own, while 'replace' puts the new version in the old one's place and carries its settings over.
 * Each test starts a new project in the shared store and reads the state again after changes; some
 * go on to the saved or packaged files.
 */
import { expect, test } from 'vitest';
import { tableLayout } from '../../document/manifest/lutPasses';
import { setAtPointer } from '../../document/manifest/pointer';
import { findProjectFile } from '../../document/manifest/projectFiles';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import { readProjectFile, writeProjectFile } from '../../document/projectFile/projectFile';
import type { ProjectAsset } from '../../document/projectRecord';
import { editManifest } from '../../document/store/editManifest';
import { endUndoStep, useProjectStore } from '../../document/store/projectStore';
import { sizedModel } from '../../gltf/testing/sizedModel';
import { parseLutPassOptions } from '../../shader/colour/lutPassShader';
import { addLutPass } from '../add-layer/lutPass';
import { addToProject } from './addToProject';
import { uniqueSequenceName } from './sequences';

/**
 * All hats share one name and path, so only the id and the byte tell them apart. The byte is in
 * the data and in `vertexCount`, which shows whether both were replaced together.
 */
const hat = (id: string, byte: number): ProjectAsset => ({
  id,
  type: 'model',
  name: 'hat.glb',
  originalPath: 'assets/hat.glb',
  data: Uint8Array.of(byte),
  metadata: { vertexCount: byte },
});

test('a new version of a model also replaces the file of its copies, which ship the same one', () => {
  const { createNewProject, duplicateAsset } = useProjectStore.getState();
  createNewProject('Hats');
  addToProject({ asset: hat('old', 1) });
  duplicateAsset('old');
  addToProject({ asset: hat('new', 2) }, 'replace');

  const { manifest, assets } = useProjectStore.getState().project!;
  expect(assets.map(({ data, metadata }) => [data![0], metadata.vertexCount])).toEqual([
    [2, 2],
    [2, 2],
  ]);
  // What refers to the file by its id, such as artwork on the face mask, finds the new version.
  expect(assets.some(({ id }) => id === 'old')).toBe(true);
  // Both copies point to the same path, so the package has one file for them, and it has to be the
  // new one.
  expect(buildKelvraPackage(manifest, assets).assets.get('assets/hat.glb')).toEqual(
    Uint8Array.of(2),
  );
});

test('a new version in another unit looks as large wherever the model stands', () => {
  const { createNewProject, duplicateAsset, setAssetTransform, undo } = useProjectStore.getState();
  createNewProject('Hats');
  const bring = (id: string, size: number) =>
    addToProject({ asset: { ...hat(id, 0), data: sizedModel(size) } }, 'replace').resizedBy;
  // Lists the scales in the manifest first and then those of the asset records, since a model's
  // size is kept in both.
  const sizes = () => {
    const { manifest, assets } = useProjectStore.getState().project!;
    const entries = Object.values(manifest.assets!).map(({ scale }) => scale);
    return [...entries, ...assets.map(({ transform }) => transform?.scale[0])];
  };
  bring('metres', 0.25);
  duplicateAsset('metres');
  // Three different values show that each axis is converted by itself.
  editManifest((manifest) => setAtPointer(manifest, '/assets/hat_2/scale', [120, 30, 7]));
  // As the classic editor has it.
  setAssetTransform('metres', { scale: [100, 100, 100] });
  const before = sizes();
  // Closes the undo step here, so that the undo below takes back only the replacement and not the
  // scales set up before it.
  endUndoStep();
  // The model's number grows 120 times, from 0.25 to 30, yet the factor is a plain change of unit,
  // 0.01, and not 1/120. So 120, 30 and 7 become 1.2, 0.3 and 0.07, and the copy without a
  // transform still has none.
  expect(bring('centimetres', 30)).toBe(0.01);
  expect(sizes()).toEqual([1, [1.2, 0.3, 0.07], 1, undefined]);
  undo();
  expect(sizes()).toEqual(before);
  // Eight times the size is taken as a model that really is larger, so the factor is 1 and no
  // scale changes.
  expect(bring('larger', 0.25 * 8)).toBe(1);
  expect(sizes()).toEqual(before);
});

test('a model that comes in again is an object of its own, wherever the file lies', () => {
  const { createNewProject, duplicateAsset, removeAsset, addAsset } = useProjectStore.getState();
  createNewProject('Hats');
  addToProject({ asset: hat('original', 1) });
  duplicateAsset('original');
  removeAsset('original');
  // The copy keeps `hat_2` and is not taken for the returning model, which gets the key `hat` that
  // the removal set free.
  addToProject({ asset: hat('again', 1) });
  const keys = () => useProjectStore.getState().project!.assets.map((asset) => asset.manifestKey);
  expect(keys()).toEqual(['hat_2', 'hat']);

  // An undeclared file of the same name must not draw the new one onto the path of another.
  addAsset({ ...hat('leftover', 2), originalPath: 'assets/old/hat.glb' });
  const { asset } = addToProject({ asset: hat('new', 2) });
  // The new model has the leftover's byte 2, so it shares that file's path; `assets/hat.glb`
  // belongs to a model with byte 1.
  expect(asset.originalPath).toBe('assets/old/hat.glb');
  expect(keys()).toEqual(['hat_2', 'hat', undefined, 'hat_3']);
  removeAsset('new');
  expect(Object.keys(useProjectStore.getState().project!.manifest.assets!)).toEqual([
    'hat_2',
    'hat',
  ]);
});

test('a clip never gets the folder in which an opened package has its frames', () => {
  const { createNewProject, addAsset } = useProjectStore.getState();
  createNewProject('Rain');
  const originalPath = 'assets/rain/frame000001.png';
  addAsset({ id: 'f', type: 'texture', name: 'frame000001.png', originalPath, metadata: {} });
  // The folder in the frame's path is enough to make `rain` taken, though no clip of that name
  // exists.
  expect(uniqueSequenceName('rain')).toBe('rain_2');
});

test('a new version of a model keeps the springs that its author has tuned', () => {
  const { createNewProject } = useProjectStore.getState();
  createNewProject('Springs');
  const springChainsDetected = [{ name: 'ear', bones: ['ear_1', 'ear_2'] }];
  const springs = () => useProjectStore.getState().project!.manifest.assets?.hat?.springBones;
  addToProject({ asset: { ...hat('old', 1), springChainsDetected } });
  // Springs found in a model are entered but stay switched off until the author enables them.
  expect(springs()).toMatchObject({ enabled: false, chains: [{ name: 'ear' }] });
  const tuned = { enabled: true, chains: [{ name: 'ear', limit: 10, joints: [] }] };
  editManifest((manifest) => setAtPointer(manifest, '/assets/hat/springBones', tuned));
  // The new version brings the same detected chains, which must not overwrite the tuned ones.
  addToProject({ asset: { ...hat('new', 2), springChainsDetected } }, 'replace');
  expect(springs()).toEqual(tuned);

  // Its bones are all that springs can move.
  const chains = [{ name: 'tail', joints: ['tail_1'] }, ...tuned.chains];
  editManifest((manifest) => setAtPointer(manifest, '/assets/hat/springBones/chains', chains));
  // The rig has no `tail_1`, so the tail chain is dropped, while the ear chain stays as it was
  // tuned.
  addToProject({ asset: { ...hat('newer', 3), rigBones: ['ear_1', 'ear_2'] } }, 'replace');
  expect(springs()).toEqual(tuned);
});

test('something new never costs the author a file of the same name', async () => {
  const { createNewProject } = useProjectStore.getState();
  createNewProject('Two folders');
  const picture = (path: string, byte: number): ProjectAsset => {
    const name = path.split('/').at(-1)!;
    const data = Uint8Array.of(byte);
    // The byte is part of the id, so two pictures at one path remain distinct records.
    return { id: path + byte, type: 'texture', name, originalPath: path, data, metadata: {} };
  };
  const model = (id: string, text: string): ProjectAsset => ({
    ...hat(id, 0),
    data: new TextEncoder().encode(text),
  });
  const bring = (asset: ProjectAsset) => addToProject({ asset }).key;
  expect(bring(model('one', '{}'))).toBe('hat');
  // Same name but different content: the second model gets its own key and, as the list below
  // shows, its own file.
  expect(bring(model('two', '[]'))).toBe('hat_2');
  expect(bring(picture('assets/logo.png', 1))).toBe('logo');
  // The names differ only in case, which would be one file on a system that ignores case, so the
  // second one gets a number.
  expect(bring(picture('assets/Logo.png', 2))).toBe('Logo_2');
  // The very same picture serves again, whichever name it has got; a model becomes another object.
  expect(bring(picture('assets/Logo.png', 2))).toBe('Logo_2');
  expect(bring(model('two again', '[]'))).toBe('hat_3');

  // Goes through saving and reading back, so the keys and paths have to hold in the stored project
  // and not just in memory.
  const saved = Buffer.concat(await writeProjectFile(useProjectStore.getState().project!));
  const { manifest, assets } = await readProjectFile(saved);
  const shipped = buildKelvraPackage(manifest, assets).assets;
  const files = Object.keys(manifest.assets!).map((key) => {
    const path = findProjectFile(manifest, assets, key)?.originalPath ?? '';
    return [key, path, shipped.get(path)?.[0]];
  });
  // 0x7b and 0x5b are the first bytes of '{}' and '[]'. `hat_3` is an object of its own but shares
  // the file of `hat_2`, whose content is the same.
  expect(files).toEqual([
    ['hat', 'assets/hat.glb', 0x7b],
    ['hat_2', 'assets/hat_2.glb', 0x5b],
    ['logo', 'assets/logo.png', 1],
    ['Logo_2', 'assets/Logo_2.png', 2],
    ['hat_3', 'assets/hat_2.glb', 0x5b],
  ]);
  expect(new Set(assets.map(({ id }) => id)).size).toBe(5);
});

test('a grade follows the new version of its table to another size', () => {
  const { createNewProject } = useProjectStore.getState();
  createNewProject('Grades');
  const bring = (name: string, data: Uint8Array) =>
    addToProject(
      {
        asset: { id: name, type: 'lut', name, originalPath: `assets/${name}`, data, metadata: {} },
      },
      'replace',
    );
  // A table of size n has n³ rows: 8 for the small one and 27 for the large one.
  const cube = (size: number) =>
    new TextEncoder().encode(`LUT_3D_SIZE ${size}\n${'0 0 0\n'.repeat(size ** 3)}`);
  // Just the PNG signature and the width and height at bytes 16 and 20, big-endian as PNG has
  // them; there are no pixels to decode.
  const atlas = (side: number) => {
    const png = new Uint8Array(24);
    png.set([137, 80, 78, 71, 13, 10, 26, 10]);
    new DataView(png.buffer).setUint32(16, side);
    new DataView(png.buffer).setUint32(20, side);
    return png;
  };
  for (const [name, small, large] of [
    ['warm.cube', cube(2), cube(3)],
    ['cold.png', atlas(16), atlas(24)],
  ] as const) {
    const { key, asset, manifest } = bring(name, small);
    const size = tableLayout(asset)!;
    editManifest(() => addLutPass(manifest, { key, name, size, intensity: 0.5 }).manifest);
    const pass = bring(name, large).manifest.chain!.passes!.at(-1)!;
    // The pass was made for the small table and must now read 3, while its intensity stays. For
    // the picture that is an eighth of its side, 24 / 8.
    expect(parseLutPassOptions(pass, 'table')).toMatchObject({
      lutSize: 3,
      atlasSize: name === 'cold.png' ? 24 : 512,
      intensity: 0.5,
    });
  }
});

test('a second script leaves the running one in its place until that is gone', () => {
  const { createNewProject, removeAsset } = useProjectStore.getState();
  createNewProject('Game');
  const bring = (name: string, sameName?: 'replace') => {
    // The text includes the mode, so the second `helpers.lua` differs from the first and is a real
    // replacement.
    const data = new TextEncoder().encode(`-- ${name} ${sameName}`);
    const originalPath = `assets/${name}`;
    const asset = { id: name, type: 'script', name, originalPath, data, metadata: {} } as const;
    return addToProject({ asset }, sameName);
  };
  const running = () => useProjectStore.getState().project!.manifest.game?.script;
  const main = bring('play.lua');
  bring('helpers.lua');
  bring('helpers.lua', 'replace');
  expect(running()).toBe('assets/play.lua');
  removeAsset(main.asset.id);
  bring('next.lua');
  // `helpers.lua` is still in the project, but the place goes to the script that comes in once it
  // is free.
  expect(running()).toBe('assets/next.lua');
});
