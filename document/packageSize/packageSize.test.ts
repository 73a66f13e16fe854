/*
 * Runs the size report, the row grouping, the usage map and the formatters over one small filter.
 * The report is built once at load and shared by several tests, so a test must not change it, and
 * a new asset in the list shifts the sums that others expect. Each asset stands for one case: an
 * expanded sequence, a transcoded model, two files on one path, a shader with an include, a stray
 * frame and an asset without bytes. The later tests bring their own small manifests or plain
 * tables.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { assetUsageMap, reportRowUsers, unusedReportRows } from './assetUsage';
import { manifestFileReferences, matchPackagePath } from './fileReferences';
import { formatByteDelta, formatBytes, formatSizeShort } from './formatBytes';
import { buildPackageSizeReport } from './packageSizeReport';
import { groupSequenceFolders, packageGroupTotals } from './reportRows';

function file(
  id: string,
  name: string,
  bytes: number,
  more: Partial<ProjectAsset> = {},
): ProjectAsset {
  const data = new Uint8Array(bytes);
  // What is passed in `more` comes last and replaces whole fields, so a given `metadata` isn't
  // merged with the empty one.
  return { id, name, type: 'texture', originalPath: `assets/${name}`, data, metadata: {}, ...more };
}

function bytesOf(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}

const shader = '#include "kelvra_generated.glsl"\nvoid main() {}';

/**
 * The texture "spare" is declared but named only by the backdrop, whose blur mode makes that
 * reference idle. It must therefore end up unused, while the hair shader stays in use.
 */
const manifest: FilterManifest = {
  metadata: {
    faceMask: { textureFile: 'mask.png' },
    // Coloured for now, but the author's shader is still at hand.
    hair: { mode: 'color', fragmentShaderFile: 'shaders/hair.frag' },
    // The picture behind the person gave way to a blur.
    backgroundSegmentation: { mode: 'blur', backgroundImage: 'spare' },
  },
  assets: {
    clip: { type: 'sequence', folder: 'clip' },
    hat: { type: 'model3d', file: 'assets/hat.glb' },
    spare: { type: 'texture', file: 'assets/spare.png' },
  },
  layers: [{ id: 'sticker', type: 'media', source: 'clip' }],
  chain: { passes: [{ id: 'glow', shaderFile: 'shaders/glow.frag' }] },
  reflection: { environmentDiffuseFile: 'assets/sky.kelvraenv' },
};

/**
 * Order matters: "mask2" follows "mask1" on the same path, so its 9 bytes are the ones kept.
 * "late" is a texture of its own whose path lies in the folder of "clip", with a frame number that
 * collides with neither of the two frames there.
 */
const assets = [
  file('clip', 'clip', 0, {
    type: 'sequence',
    originalPath: 'assets/clip',
    frames: [new Uint8Array(30), new Uint8Array(50)],
    metadata: { fileSize: 20, mimeType: 'image/gif', originalFileName: 'cat.gif' },
  }),
  file('hat', 'hat.glb', 400, { type: 'model', metadata: { convertedFrom: 'fbx' } }),
  file('mask1', 'mask.png', 7, { originalPath: 'assets/faces/mask.png' }),
  file('mask2', 'mask.png', 9, {
    originalPath: 'assets/faces/mask.png',
    metadata: { fileSize: 1 },
  }),
  file('glow', 'glow.frag', 0, {
    type: 'shader',
    originalPath: 'shaders/glow.frag',
    data: bytesOf(shader),
  }),
  file('sky', 'sky.kelvraenv', 5, { type: 'environment' }),
  file('hair', 'hair.frag', 3, { type: 'shader', originalPath: 'shaders/hair.frag' }),
  file('spare', 'spare.png', 11),
  file('late', 'clip_3.png', 13, { originalPath: 'assets/clip/frame000003.png' }),
  { ...file('gone', 'gone.png', 0), data: undefined },
];

const report = buildPackageSizeReport(manifest, assets);
const rowOf = (id: string) => report.files.find(({ assetId }) => assetId === id);

test('sizes are those of the package', () => {
  // The frames weigh 30 + 50 = 80 bytes against a supplied file of 20, so the delta is 60 and the
  // row counts as inflated.
  expect(rowOf('clip')).toMatchObject({
    paths: ['assets/clip/frame000001.png', 'assets/clip/frame000002.png'],
    packedBytes: 80,
    sourceBytes: 20,
    deltaBytes: 60,
    conversion: { kind: 'expanded', originalName: 'cat.gif', originalFormat: 'image/gif' },
    inflated: true,
  });
  // Once `convertedFrom` is set, the size of the author's file is unknown, and the delta with it.
  // Without an original file name, the asset's own name stands in.
  expect(rowOf('hat')).toMatchObject({
    sourceBytes: null,
    deltaBytes: null,
    conversion: { kind: 'transcoded', originalName: 'hat.glb', originalFormat: 'fbx' },
    unverifiedConversion: true,
  });
  // The noted file size of 1 is ignored, because only sequences are compared with it; the source
  // then equals the packed 9 bytes.
  expect(rowOf('mask2')).toMatchObject({ sourceBytes: 9, deltaBytes: 0, conversion: null });
  // The shader's bytes are read from the whole package, where its generated header is filled in,
  // so they exceed the text given here.
  expect(rowOf('glow')!.packedBytes).toBeGreaterThan(shader.length);
  expect(report.dropped).toEqual([rowOf('gone')]);
});

test('of two files with one path only the bytes that ship count', () => {
  expect(report.collisions).toEqual([
    { path: 'assets/faces/mask.png', assetIds: ['mask1', 'mask2'], shadowedBytes: 7 },
  ]);
  // The rows count both masks, 7 and 9 bytes, but the package's map holds one value for their
  // path. Taking off the shadowed 7 must give the package's own total.
  const packed = report.files.reduce((total, { packedBytes }) => total + packedBytes, 0);
  expect(report.assetBytes).toBe(packed - 7);
  // Two frames, seven other distinct asset paths and the manifest make ten; the masks share a path
  // and "gone" writes none.
  expect(report.entryCount).toBe(10);
});

test('a picture is used however loosely a layer names it', () => {
  const badge = { type: 'texture', file: 'assets/star.png' };
  const refs = (source: string) =>
    manifestFileReferences({
      assets: { badge },
      layers: [{ id: 'sticker', type: 'media', source }],
    }).map(({ ref }) => ref);
  // Only "badge" is the entry's key. The other two spellings reach it through the lookup by file
  // name.
  for (const source of ['badge', 'star', 'old/star.png'])
    expect(refs(source)).toContain(badge.file);
  expect(refs('moon')).toEqual([]);
});

test('a filter that lacks its metadata is measured all the same', () => {
  expect(buildPackageSizeReport({}, assets).assetBytes).toBeGreaterThan(0);
});

test('a project without files weighs what its manifest weighs', () => {
  // `length` counts UTF-16 units, but "Ü" and "ï" take two bytes each in UTF-8, hence the 2 added
  // below. The metadata is already present, so measuring adds nothing to the manifest.
  const text = JSON.stringify({ name: 'Ünïcode', metadata: {} }, null, 2);
  expect(buildPackageSizeReport(JSON.parse(text), [])).toMatchObject({
    assetBytes: 0,
    totalBytes: text.length + 2,
    entryCount: 1,
  });
});

test('the files of a sequence folder are one row', () => {
  const rows = groupSequenceFolders(report.files, manifest);
  // "late" joins the two frames: 2 + 1 entries and 80 + 13 = 93 bytes. The 20 source bytes of
  // "clip" don't speak for the whole row, so it has no source size and isn't inflated.
  expect(rows[0]).toMatchObject({
    key: 'folder:clip',
    sequenceFolder: 'clip',
    group: 'videos',
    entryCount: 3,
    packedBytes: 93,
    sourceBytes: null,
    inflated: false,
  });
  expect(rows.slice(1).map(({ key }) => key)).not.toContain('late');
  // Totals come in the fixed order of the groups, not by size. The images are 7 + 9 + 11 + 0 = 27
  // bytes, so the shadowed mask still counts here.
  expect(packageGroupTotals(rows).slice(0, 3)).toEqual([
    { group: 'models', bytes: 400, count: 1 },
    { group: 'images', bytes: 27, count: 4 },
    { group: 'videos', bytes: 93, count: 1 },
  ]);
});

test('files know who uses them', () => {
  const usage = assetUsageMap(manifest, report.files);
  const rows = groupSequenceFolders(report.files, manifest);
  // "mask.png" agrees with "assets/faces/mask.png" in the file name alone, so both masks get the
  // same weak user.
  expect(rows.map((row) => [row.key, ...reportRowUsers(row, usage)])).toEqual([
    ['folder:clip', { ref: 'clip', label: 'clip · sequence', weak: false }],
    ['hat', { ref: 'assets/hat.glb', label: 'hat · model3d', weak: false }],
    ['mask1', { ref: 'mask.png', label: 'Face mask · texture', weak: true }],
    ['mask2', { ref: 'mask.png', label: 'Face mask · texture', weak: true }],
    ['glow', { ref: 'shaders/glow.frag', label: 'Pass "glow" · fragment', weak: false }],
    ['sky', { ref: 'assets/sky.kelvraenv', label: 'The manifest', weak: false }],
    ['hair', { ref: 'shaders/hair.frag', label: 'Hair · shader', weak: false }],
    ['spare'],
    ['gone'],
  ]);
  expect(unusedReportRows(rows, usage)).toMatchObject({
    rows: [{ key: 'spare' }, { key: 'gone' }],
    bytes: 11,
  });
  // An empty map knows none of the files, and unknown files count as used.
  expect(unusedReportRows(rows, new Map()).rows).toEqual([]);

  const mask = { layers: [{ textureFile: 'assets/spare.png' }, { assetId: 'mask1' }] };
  const withMask = assetUsageMap(manifest, report.files, mask);
  // The artwork user is added after those found by path, so `at(-1)` picks it although "mask1"
  // also has a weak match.
  const labels = ['spare', 'mask1'].map((id) => withMask.get(id)?.usedBy.at(-1)?.label);
  expect(labels).toEqual(['Face mask · base texture', 'Face mask · artwork']);
});

// The last column lists the scripts left unused. A game that names no script uses "main", whatever
// the case of its type; a filter that is no game uses neither.
test.each([
  ['an empty script', { type: 'game', game: { script: '' } }, ['spare']],
  ['no settings', { type: 'Game' }, ['spare']],
  ['another script', { type: 'game', game: { script: 'scripts/spare.lua' } }, ['main']],
  ['no game', { type: 'effect' }, ['main', 'spare']],
])('the script that runs is in use: %s', (_, game, unused) => {
  const scripts = ['main', 'spare'].map((id) =>
    file(id, `${id}.lua`, 9, { type: 'script', originalPath: `scripts/${id}.lua` }),
  );
  const { files } = buildPackageSizeReport(game, scripts);
  const { rows } = unusedReportRows(groupSequenceFolders(files, game), assetUsageMap(game, files));
  expect(rows.map(({ key }) => key)).toEqual(unused);
});

// "assets/" may be added to a file reference but isn't taken off it, so the second row matches
// only weakly. A folder matches up to its slash, which keeps "x" out of "xy", and the bare assets
// folder matches nothing.
test.each([
  ['a.png', 'assets/a.png', false, 'exact'],
  ['assets/a.png', 'a.png', false, 'weak'],
  ['x/', 'assets/x/frame000001.png', true, 'exact'],
  ['x', 'assets/xy/frame000001.png', true, undefined],
  ['assets/', 'assets/x/frame000001.png', true, undefined],
])('"%s" and the path "%s"', (reference, path, isFolder, match) => {
  expect(matchPackagePath(reference, path, isFolder)).toBe(match);
});

// Below a megabyte sizes are rounded to whole units, so 1536 bytes, or 1.5 KB, read "2 KB".
test.each([
  [Number.NaN, '—'],
  [0, '0 B'],
  [1536, '2 KB'],
  [1.5 * 1024 ** 2, '1.5 MB'],
  [1.25 * 1024 ** 3, '1.25 GB'],
  [-2048, '-2 KB'],
])('%d bytes read "%s"', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text);
});

test('differences and short sizes', () => {
  expect([1024, -1024, 0].map(formatByteDelta)).toEqual(['+1 KB', '-1 KB', '0 B']);
  // Unlike `formatBytes`, the short form keeps the half of 1.5 KB and drops the decimal of a round
  // 2 KB.
  expect([0, 500, 1536, 2048, 1024 ** 3].map(formatSizeShort)).toEqual([
    '0 B',
    '500 B',
    '1.5 KB',
    '2 KB',
    '1 GB',
  ]);
});
