/*
 * Tests the project file from both ends: what is written is read back, and archives made by hand
 * are given to the reader. The first test also looks into the archive itself, for its entry names,
 * order and compression. The second covers assets that compete for one path, where no content may
 * be lost and shared bytes should stay shared. The last group separates damage that is tolerated,
 * such as a lost asset file, from damage that makes the whole file unreadable.
 */
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { describe, expect, it } from 'vitest';
import type { ProjectAsset } from '../projectRecord';
import { readProjectFile, writeProjectFile } from './projectFile';

/**
 * Large, patterned bytes and, below, random ones that hardly compress, so both kinds of content
 * pass through the archive code.
 */
const large = new Uint8Array(2_500_000).map((_, i) => (i >> 4) ^ i);
const noise = crypto.getRandomValues(new Uint8Array(60_000));
const manifest = { name: 'Über', assets: { head_2: { type: 'model3d', file: 'head.glb' } } };
/**
 * `rest` comes last, so a test can override the default type and metadata.
 */
const asset = (name: string, rest: Partial<ProjectAsset>): ProjectAsset => ({
  id: `asset_${name}`,
  type: 'texture',
  name,
  metadata: { fileSize: 3 },
  ...rest,
});

// The three assets differ in how they are stored: a model with all its optional settings, a script
// outside `assets/`, and a sequence made of several frames.
it('keeps everything that reopening needs', async () => {
  const transform = { position: [1, 2, 3], rotation: [0, 0, 0], scale: [1, 1, 1] } as const;
  const frames = [noise, strToU8('2')];
  const project = {
    id: '5f0c6f3e-9f7e-4d55-8b8e-0b0d6f1f8a11',
    name: 'Über',
    manifest,
    faceMaskDoc: { layers: [{ png: 'data:' }] },
    assets: [
      asset('head (2)', {
        type: 'model',
        originalPath: 'assets/head.glb',
        data: large,
        visible: false,
        centerOffset: [0, 1, 0],
        transform,
        rigBones: ['hair'],
        springChainsDetected: [],
        springBoneConfig: { chains: [{ joints: ['hair'] }] },
        manifestKey: 'head_2',
        autoRecenter: true,
      }),
      asset('main.lua', { type: 'script', originalPath: 'scripts/main.lua', data: strToU8('--') }),
      asset('rain', { type: 'sequence', frames, data: noise, frameCount: 2, fps: 12, loop: false }),
    ],
  };
  // The writer returns the archive in parts, which have to be joined in order before reading.
  const bytes = Buffer.concat(await writeProjectFile(project));

  const names: string[] = [];
  const methods = new Set<number>();
  const index = unzipSync(bytes, {
    // The filter sees each entry, which lets it record them all while only the index is unpacked.
    filter: (file) => {
      names.push(file.name);
      if (!file.name.endsWith('/')) methods.add(file.compression);
      return file.name === 'project.json';
    },
  })['project.json']!;
  // 8 is the ZIP number for deflate. Even the random bytes are stored that way; folder entries are
  // left out of the check.
  expect(methods).toEqual(new Set([8]));
  // Folders come before their contents and the index comes last. The script moves under `assets/`,
  // and frames are numbered from 1.
  expect(names).toEqual([
    'assets/',
    'assets/head.glb',
    'assets/scripts/',
    'assets/scripts/main.lua',
    'assets/rain/',
    'assets/rain/frame000001.png',
    'assets/rain/frame000002.png',
    'project.json',
  ]);
  // The index is indented text that starts with its version.
  expect(strFromU8(index)).toMatch(/^\{\n {2}"version": 1,\n {2}"id": /);

  const reopened = await readProjectFile(bytes);
  // Assets are emptied on both sides here and compared one by one below.
  expect({ ...reopened, assets: [] }).toEqual({ ...project, assets: [] });
  reopened.assets.forEach((read, i) => {
    // The bytes are split off so that they can be compared directly. For the sequence, `data` is
    // its first frame, which is what the reader puts there.
    const { data, ...rest } = project.assets[i]!;
    expect(read).toMatchObject(rest);
    expect(Buffer.compare(read.data!, data!)).toBe(0);
  });
});

// Four textures claim `a.png`, the first two with the very same bytes. The two sequences both lead
// to the folder `assets/s`.
it('loses no file when two assets claim one path', async () => {
  const shared = strToU8('same');
  const originalPath = 'assets/a.png';
  const frames = (text: string) => [strToU8(text)];
  const { assets } = await readProjectFile(
    Buffer.concat(
      await writeProjectFile({
        name: 'n',
        manifest,
        assets: [
          asset('a.png', { originalPath, data: shared }),
          asset('a copy', { originalPath, data: shared }),
          asset('b', { originalPath, data: strToU8('other') }),
          asset('c', { originalPath, data: strToU8('third') }),
          asset('s', { type: 'sequence', frames: frames('1') }),
          asset('t', { type: 'sequence', originalPath: 'assets/s', frames: frames('2') }),
        ],
      }),
    ),
  );
  expect(assets.map(({ data }) => strFromU8(data!))).toEqual([
    'same',
    'same',
    'other',
    'third',
    '1',
    '2',
  ]);
  // The same array and not merely an equal one: a path is unpacked once and handed to both assets.
  expect(assets[1]!.data).toBe(assets[0]!.data);
  // The asset keeps the path it claimed, although its bytes had to be stored under another.
  expect(assets[2]!.originalPath).toBe(originalPath);
});

describe('readProjectFile', () => {
  // An object is turned into JSON, while a string is written as it stands, which allows an index
  // that does not parse.
  const file = (index: object | string, files: Record<string, string> = {}) =>
    zipSync({
      'project.json': strToU8(typeof index === 'string' ? index : JSON.stringify(index)),
      ...Object.fromEntries(Object.entries(files).map(([path, text]) => [path, strToU8(text)])),
    });

  // The index has no version either. `Number(undefined)` is NaN, which is not greater than the
  // supported version, so the file is accepted.
  it('opens files with missing and malformed parts', async () => {
    const framePaths = ['assets/r/1', 'assets/r/2', 'assets/r/3'];
    const project = await readProjectFile(
      file(
        {
          manifest,
          assets: [
            { type: 'sequence', name: 'r', framePaths, frameCount: 3 },
            { type: 'texture', name: 'gone.png', storagePath: 'assets/gone.png' },
            { type: 'constructor', storagePath: 'assets/x.glb', transform: 5, rigBones: 'a' },
            { type: 'texture', name: 'evil', originalPath: '../../evil' },
            { id: 'asset_2', type: 'texture', name: 'twin.png' },
          ],
        },
        { 'assets/r/1': '1', 'assets/r/3': '3' },
      ),
    );
    const [sequence, gone, model, evil, twin] = project.assets;
    expect(project).toMatchObject({ id: undefined, name: '' });
    // The second frame is missing from the archive and is skipped, but the recorded count of 3 is
    // kept.
    expect(sequence).toMatchObject({ frames: [strToU8('1'), strToU8('3')], frameCount: 3 });
    // Without bytes it goes on blocking the export.
    expect(gone!.data).toBeUndefined();
    // A record without an id is named after its position, counted from 0. The unknown type gives
    // way to one that fits the `.glb` path; `constructor` is a hard case because plain objects
    // inherit a member of that name.
    expect(model).toMatchObject({ id: 'asset_2', name: 'x.glb', type: 'model', metadata: {} });
    expect(model!.transform).toBeUndefined();
    // Each `..` step becomes `_`, so the path cannot lead out of its folder.
    expect(evil!.originalPath).toBe('_/_/evil');
    // Removing one file must not take another along.
    expect(twin!.id).toBe('asset_2_2');
  });

  // The third column is a part of the expected message, since `toThrow` with a string looks for it
  // anywhere in the text. `asset 1` is the first record, as messages count from 1.
  it.each<[string, Uint8Array, string]>([
    ['no archive', strToU8('hello'), 'Not a Kelvra project file'],
    ['nothing', new Uint8Array(), 'Not a Kelvra project file'],
    [
      'another archive',
      zipSync({ a: strToU8('') }),
      'Not a Kelvra project file (missing project.json)',
    ],
    ['a newer version', file({ version: 2, manifest }), 'newer Studio (v2); please update.'],
    ['broken JSON', file('{"version": 1'), 'JSON'],
    ['no manifest', file({ version: 1 }), 'no manifest'],
    ['a broken record', file({ manifest, assets: [null] }), 'asset 1'],
  ])('refuses %s', async (_what, bytes, message) => {
    await expect(readProjectFile(bytes)).rejects.toThrow(message);
  });
});
