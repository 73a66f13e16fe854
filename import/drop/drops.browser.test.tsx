/*
 * Runs both ways of dropping files in a real browser: straight through importDroppedFiles, and
 * through the classic work area's drop zone with its folder picker. Each test starts from
 * startImporting, feeds in files built in memory or fetched from fixtures, and then checks the
 * project's assets, its manifest and the notices. Steps within a test build on each other, because
 * later names depend on what was added before.
 */
import type { RefObject } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useProjectStore } from '../../document/store/projectStore';
import springyUrl from '../../scripts/fixtures/spring_bones/assets/bone_chain.glb?url';
import { AssetDropZone } from '../../shell/classic/assets/AssetDropZone';
import { mount } from '../../ui/testing/mount';
import clipUrl from '../media/fixtures/portrait.webm?url';
import {
  assetNames,
  fetchBytes,
  noticeTitles,
  openProject,
  pngPicture,
  startImporting,
  wavSound,
} from '../testing';
import { importDroppedFiles } from './importDroppedFiles';

/**
 * A table of size 2 needs 2 × 2 × 2 = 8 colour rows, hence the eight lines after the header.
 */
const cube = ['LUT_3D_SIZE 2', ...Array.from({ length: 8 }, () => '0 0 0')].join('\n');
/**
 * The media type is empty unless given, so the extension has to decide; the one-byte default
 * content is enough where a file is to be refused or passed on unread.
 */
const file = (name: string, content: Uint8Array | string = 'x', type = '') =>
  new File([content as BlobPart], name, { type });

beforeEach(() => startImporting());

// Twelve files go in, the eleven of the list and the folder; five are added and seven refused,
// each list in the order of the drop.
test('a drop on the editor takes what it can, and says why it refuses the rest', async () => {
  const clip = await fetchBytes(clipUrl);
  const drop = [
    file('a.png', await pngPicture(4)),
    file('notes.txt'),
    file('b.cube', cube),
    file('README'),
    file('c.cube'),
    file('dance.webm', clip),
    file('dance.gif'),
    file('hat.vrm', await fetchBytes(springyUrl)),
    file('mask.glb'),
    file('song.m4a'),
    file('song.flac', `fLaC${' '.repeat(50)}`),
  ];
  const folder = file('folder.png');
  // Stands in for a dropped folder, which looks like a file until reading it fails.
  folder.arrayBuffer = () => Promise.reject(new DOMException('gone', 'NotFoundError'));
  const { added, rejected } = await importDroppedFiles([...drop, folder]);
  expect(added.map(({ name }) => name)).toEqual([
    'a.png',
    'b.cube',
    'dance (48 frames)',
    'hat.vrm',
    'song.flac',
  ]);
  expect(rejected.map(({ name, why }) => `${name}: ${why}`)).toEqual([
    'notes.txt: Studio has no importer for .txt files.',
    'README: Studio cannot tell what that file is — it has no extension.',
    expect.stringContaining('c.cube: '),
    'dance.gif: No frames found in GIF',
    expect.stringContaining('mask.glb: It holds no model'),
    expect.stringContaining('song.m4a: Asset "song" is a .m4a.'),
    expect.stringContaining('folder.png: It could not be read.'),
  ]);
  expect(noticeTitles()).toEqual(['Added 5 files', '7 files were not added']);
  const { metadata, assets } = openProject().manifest;
  expect(metadata?.requires3DRenderer).toBe(true);
  // Its springs can be switched on, as those of a picked model.
  expect(assets?.hat?.springBones).toMatchObject({ enabled: false, chains: [{ name: 'Hair' }] });

  // The same clip again: "dance (48 frames)" already claims the base name dance, so the new
  // sequence moves on to dance_2.
  await importDroppedFiles([file('dance.webm', clip)]);
  expect(assetNames().at(-1)).toBe('dance_2 (48 frames)');

  // Without an open project even a good picture is left out, and one notice says so.
  useProjectStore.getState().clearProject();
  expect((await importDroppedFiles([file('a.png')])).added).toEqual([]);
  expect(noticeTitles().at(-1)).toBe('No filter is open');
});

// A model is handed to the onModelImport callback instead of the project, so hat.glb is missing
// from the asset names. The text file is refused although text/plain is listed, because that type
// is too vague to count without a known extension.
test('the classic work area takes dropped files and a folder of frames', async () => {
  let picker: RefObject<HTMLInputElement | null> | undefined;
  const onModelImport = vi.fn();
  const host = mount(
    <AssetDropZone
      onFolderInputRefReady={(ready) => {
        picker = ready;
      }}
      onModelImport={onModelImport}
    >
      <p>Work area</p>
    </AssetDropZone>,
  );
  const dataTransfer = new DataTransfer();
  for (const dropped of [
    file('hat.glb'),
    file('main.lua'),
    file('beep.wav', wavSound()),
    file('notes.txt', 'x', 'text/plain'),
  ]) {
    dataTransfer.items.add(dropped);
  }
  // The event is raised on the child and bubbles up to the drop zone around it.
  const raise = (type: string) =>
    host
      .querySelector('p')
      ?.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }));
  raise('dragover');
  await expect.poll(() => host.textContent).toContain('Drop files to import');
  raise('drop');
  await expect.poll(assetNames).toEqual(['main.lua', 'beep.wav']);
  expect(host.textContent).toBe('Work area');
  expect(onModelImport).toHaveBeenCalledWith('hat.glb', new TextEncoder().encode('x'));
  const { game, audio } = openProject().manifest;
  expect(game?.script).toBe('scripts/main.lua');
  expect(audio).toMatchObject({ tracks: [{ asset: 'beep', autoplay: true }] });

  const frame = await pngPicture(4);
  const frames = ['f2.png', 'f1.png'].map((name) => {
    const chosen = file(name, frame);
    // webkitRelativePath is read-only and empty on a constructed File, so it is defined by hand;
    // the folder next to the file, walk, names the sequence.
    Object.defineProperty(chosen, 'webkitRelativePath', { value: `shots/walk/${name}` });
    return chosen;
  });
  const input = picker?.current;
  // The files setter of an input takes a FileList, not an array, so the property is shadowed on
  // the element.
  Object.defineProperty(input, 'files', { value: frames });
  input?.dispatchEvent(new Event('change', { bubbles: true }));
  await expect.poll(() => assetNames().at(-1)).toBe('walk (2 frames)');
});
