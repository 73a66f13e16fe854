import { beforeEach, expect, test } from 'vitest';
import type { ProjectAsset } from '../../document/projectRecord';
import { formatProjectSize } from './formatProjectSize';
import { layoutFaceBox, mediaLayerRect } from './layoutGeometry';
import {
  findMediaSourceAsset,
  findPackagedSequence,
  findProjectAssetForKey,
} from './projectAssetLookup';
import { shownTab } from './rightPanelTabs';
import { useShellUi } from './shellUi';

const shell = () => useShellUi.getState();
const initial = shell();
beforeEach(() => useShellUi.setState(initial, true));

test('region sizes are whole pixels within their bounds, and the rail opens with its width', () => {
  const rail = [131.6, 131.4, 1000].map((width) => {
    shell().setRailW(width);
    return [shell().railW, shell().railOpen];
  });
  expect(rail).toEqual([
    [132, true],
    [131, false],
    [280, true],
  ]);
  shell().toggleRail();
  expect(shell()).toMatchObject({ railW: 56, railOpen: false });
  shell().toggleRail();
  expect(shell()).toMatchObject({ railW: 196, railOpen: true });

  shell().setPanelW(279.6);
  shell().setLayersH(9000);
  expect(shell()).toMatchObject({ panelW: 280, layersH: 640 });
});

test('guided mode leaves the code tab for good, and "Add a layer" forgets its last step', () => {
  shell().setTab('code');
  shell().setMode('guided');
  shell().setMode('everything');
  expect(shell().tab).toBe('layers');
  expect(shownTab('guided', 'code')).toBe('layers');

  shell().setAddLayerOpen(true, 'object');
  shell().setAddLayerOpen(true);
  expect(shell().addLayerStep).toBe('layer');
});

test.each([
  [-3, '0 KB'],
  [100, '1 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1.0 MB'],
])('%d bytes are "%s"', (bytes, text) => expect(formatProjectSize(bytes)).toBe(text));

test('a layer finds its file by key, then by the name of a file without one', () => {
  const asset = (name: string, manifestKey?: string): ProjectAsset => ({
    id: name,
    type: 'texture',
    name,
    manifestKey,
    metadata: {},
  });
  const assets = [
    asset('fonts/Inter.ttf', 'taken'),
    asset('Inter.woff2'),
    asset('dance.gif (24 frames)'),
    asset('constructor.png'),
  ];
  const manifest = { assets: { body: { file: 'assets/Inter.ttf' } } };
  const font = (key: string) => findProjectAssetForKey(key, manifest, assets)?.name;
  expect(['taken', 'body', 'constructor', 'toString'].map(font)).toEqual([
    'fonts/Inter.ttf',
    'Inter.woff2',
    'constructor.png',
    undefined,
  ]);
  const clip = findMediaSourceAsset('clip', { folder: 'assets/dance' }, assets);
  expect(clip?.name).toBe('dance.gif (24 frames)');
  expect(findMediaSourceAsset('', undefined, assets)).toBeUndefined();
});

test('a sequence from a package is put together from the pictures in its folder', () => {
  const frame = (name: string): ProjectAsset => ({
    id: name,
    type: 'texture',
    name,
    originalPath: `assets/ears/${name}`,
    data: new Uint8Array([Number.parseInt(name.slice(5), 10)]),
    metadata: {},
  });
  const assets = ['frame000002.png', 'frame000001.png', 'notes.txt'].map(frame);
  const ears = findPackagedSequence({ folder: 'assets/ears/', fps: 8 }, assets);
  expect(ears).toMatchObject({ fps: 8, frames: [new Uint8Array([1]), new Uint8Array([2])] });
  expect(findPackagedSequence({ folder: '' }, assets)).toBeUndefined();
});

test('face and frame media have a place without a transform', () => {
  const box = layoutFaceBox(1);
  expect(layoutFaceBox(2).width).toBeCloseTo(box.width / 2);
  const onFace = mediaLayerRect({ id: 'a', type: 'media', attachment: 'face' }, box);
  expect(onFace).toMatchObject({ cx: 0.5, w: box.width });
  expect(onFace.cy).toBeCloseTo(box.y + box.height / 2);
  const inFrame = mediaLayerRect({ id: 'b', type: 'media' }, box);
  expect(inFrame).toEqual({ cx: 0.5, cy: 0.5, w: 0.4, h: 0.225 });
});
