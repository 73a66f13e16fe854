/*
 * Checks how keys, paths and loose names are matched between a manifest's entries and the
 * project's files, in both directions. An exact key or path goes before a file name, and a name
 * before the stem shared with a file of a like kind. Of two files at one path, the later in the
 * list counts as the newer. The order of entries and files in the fixtures is therefore part of
 * what is tested.
 */
import { describe, expect, test } from 'vitest';
import type { ProjectAsset } from '../projectRecord';
import { withEntryKeys } from './entryKeys';
import {
  findAssetEntryKey,
  findProjectFile,
  findReferencedFile,
  resolveAssetKey,
} from './projectFiles';

/**
 * The path doubles as the id, so results can be compared by it unless a test gives another.
 */
function file(originalPath: string, more: Partial<ProjectAsset> = {}): ProjectAsset {
  const name = originalPath.slice(originalPath.lastIndexOf('/') + 1);
  return { id: originalPath, type: 'texture', name, originalPath, metadata: {}, ...more };
}

/**
 * Order matters where names repeat: dot.png lies in two folders and means left, which is declared
 * first. The null entry shows that a broken one doesn't stop the lookup.
 */
const entries = {
  headPicture: { type: 'image', file: 'head.png' },
  head: { type: 'model3d', file: 'assets/head.glb' },
  left: { type: 'texture', file: 'assets/left/dot.png' },
  right: { type: 'texture', file: 'assets/right/dot.png' },
  clouds: { type: 'sequence', folder: 'sky/clouds' },
  dance: { type: 'sequence', folder: 'assets/dance' },
  body: { type: 'font', file: 'assets/Inter.ttf' },
  broken: null as never,
};

// models\head.vrm has no match by path or name, but .vrm and .glb are of one kind, so the stem
// finds head. head.frag shares the stem yet not the kind, and finds nothing.
test.each([
  ['', undefined],
  ['left', 'left'],
  ['assets/head.glb', 'head'],
  ['head.png', 'headPicture'],
  ['models\\head.vrm', 'head'],
  ['head.frag', undefined],
  ['assets/right/dot.png', 'right'],
  ['dot.png', 'left'],
  ['Head.png', undefined],
  ['clouds', 'clouds'],
  ['sky/clouds', 'clouds'],
  ['toString', undefined],
])('the reference "%s" means the key %s', (reference, key) => {
  expect(resolveAssetKey({ assets: entries }, reference)).toBe(key);
});

describe('which entry is whose', () => {
  const glb = file('assets/head.glb', { type: 'model' });
  const vrm = file('assets/head.vrm', { type: 'model' });
  const again = { ...glb, id: 'again' };
  const keyed = (manifestKey: string) => ({ ...glb, id: manifestKey, manifestKey });

  // The keys stand in the order of the files. A key such as constructor, which the entries merely
  // inherit, counts as none, so that file is matched by its path.
  test.each<[files: ProjectAsset[], keys: (string | undefined)[]]>([
    [[glb], ['head']],
    [[vrm], ['head']],
    // What lies at the very path comes first, and of several the newest.
    [
      [vrm, glb],
      [undefined, 'head'],
    ],
    [
      [glb, again],
      [undefined, 'head'],
    ],
    [
      [keyed('left'), glb],
      ['left', 'head'],
    ],
    [
      [keyed('head'), glb],
      ['head', undefined],
    ],
    [
      [keyed('head'), keyed('head')],
      [undefined, 'head'],
    ],
    [[keyed('constructor')], ['head']],
    // The key is left from an entry that was removed, and another file's entry has it now.
    [
      [{ ...vrm, manifestKey: 'head' }, glb],
      [undefined, 'head'],
    ],
    [
      [
        { ...vrm, manifestKey: 'head' },
        { ...glb, manifestKey: 'gone' },
      ],
      [undefined, 'head'],
    ],
  ])('%o', (assets, keys) => {
    const known = withEntryKeys({ manifest: { assets: entries }, assets });
    expect(known.assets.map(({ manifestKey }) => manifestKey)).toEqual(keys);
    // A second pass finds nothing to assign and must give back the same object.
    expect(withEntryKeys(known)).toBe(known);
  });

  test('two objects that show one file each get an entry', () => {
    const manifest = { assets: { one: entries.head, two: entries.head } };
    const known = withEntryKeys({ manifest, assets: [glb, again] });
    // The newer file takes the first entry, and the older one gets what is left.
    expect(known.assets.map(({ manifestKey }) => manifestKey)).toEqual(['two', 'one']);
  });

  test('of a file that lies twice in a folder "assets" of its own, the newest gets the entry', () => {
    const bird = file('assets/assets/bird.png');
    const manifest = { assets: { bird: { type: 'texture', file: bird.originalPath } } };
    const known = withEntryKeys({ manifest, assets: [bird, { ...bird, id: 'again' }] });
    expect(known.assets.map(({ manifestKey }) => manifestKey)).toEqual([undefined, 'bird']);
  });

  test('a key counts only while its entry is there', () => {
    expect(findAssetEntryKey(entries, keyed('left'))).toBe('left');
    expect(findAssetEntryKey(entries, keyed('constructor'))).toBeUndefined();
    expect(findAssetEntryKey(undefined, keyed('left'))).toBeUndefined();
  });
});

test('a key leads to its file, then to the closest one without a key', () => {
  const frame = (name: string, byte: number) =>
    file(`assets/sky/clouds/${name}`, { data: new Uint8Array([byte]) });
  // The entry body names Inter.ttf, but the file of that name already has the key taken, so the
  // unkeyed Inter.woff2 is chosen by stem and kind.
  const assets = [
    file('assets/head.png'),
    file('assets/head.glb', { type: 'model' }),
    file('fonts/Inter.ttf', { manifestKey: 'taken' }),
    file('assets/Inter.woff2', { type: 'font' }),
    file('assets/dance.gif (24 frames)', { type: 'sequence' }),
    frame('frame000002.png', 2),
    frame('frame000001.png', 1),
    frame('notes.txt', 3),
  ];
  const found = (key: string) => findProjectFile({ assets: entries }, assets, key);
  expect(
    ['headPicture', 'head', 'taken', 'body', 'dance', 'toString', ''].map((key) => found(key)?.id),
  ).toEqual([
    'assets/head.png',
    'assets/head.glb',
    'fonts/Inter.ttf',
    'assets/Inter.woff2',
    'assets/dance.gif (24 frames)',
    undefined,
    undefined,
  ]);
  // Frames are sorted by path, so 1 precedes 2 although the list has them reversed; notes.txt is
  // left out because it is no .png.
  expect(found('clouds')).toMatchObject({
    type: 'sequence',
    frames: [new Uint8Array([1]), new Uint8Array([2])],
  });
});

// The bare name glow fits both files, and the first wins unless a kind is asked for. glow.png as a
// shader finds nothing, since its extension contradicts the kind.
test.each([
  ['glow.frag', undefined, 'shaders/glow.frag'],
  ['./shaders/glow.frag', undefined, 'shaders/glow.frag'],
  ['old/glow.glsl', undefined, 'shaders/glow.frag'],
  ['old/Glow.FRAG', 'shader', 'shaders/glow.frag'],
  ['glow', undefined, 'assets/glow.png'],
  ['glow', 'shader', 'shaders/glow.frag'],
  ['glow.png', 'shader', undefined],
  ['', undefined, undefined],
] as const)('"%s" as %s means %s', (reference, kind, id) => {
  const files = [file('assets/glow.png'), file('shaders/glow.frag', { type: 'shader' })];
  expect(findReferencedFile(files, reference, kind)?.id).toBe(id);
});

test('a file that was imported again is the one that counts', () => {
  const [older, newer] = [
    file('assets/left/dot.png'),
    file('assets/left/dot.png', { id: 'newer' }),
  ];
  expect(findProjectFile({ assets: entries }, [older, newer], 'left')).toBe(newer);
  const keyed = [older, newer].map((asset) => ({ ...asset, manifestKey: 'left' }));
  // With the same key on both, the later file replaces the earlier one in the index.
  expect(findProjectFile({ assets: entries }, keyed, 'left')).toBe(keyed[1]);
});
