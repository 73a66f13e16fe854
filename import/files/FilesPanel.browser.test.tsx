/*
 * Mounts the files panel in a real browser over one sample project and drives it as a user would,
 * by roles, accessible names and the keyboard. Before each test the project is loaded anew into
 * the shared project store and the confirm dialog is set to say yes. The tests then click through
 * the panel and check both what it shows and what the store holds afterwards. The sample sizes are
 * chosen so that the rounded figures on screen can be worked out by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../../document/filterManifest';
import type { ProjectAsset, ProjectAssetType } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { useTaskProgressStore } from '../../ui/notices/taskProgress';
import { mount } from '../../ui/testing/mount';
import { assetNames, openProject, startImporting } from '../testing';
import { FilesPanel } from './FilesPanel';

/**
 * The id is the path itself, and a size of 0 leaves the data out altogether. The extra fields are
 * spread last, so they win over the derived name, data and metadata, which the clip relies on.
 */
function file(path: string, type: ProjectAssetType, size: number, more = {}): ProjectAsset {
  const name = path.slice(path.lastIndexOf('/') + 1);
  const data = size > 0 ? new Uint8Array(size) : undefined;
  return { id: path, type, name, originalPath: path, data, metadata: {}, ...more };
}

/**
 * Both sequences are drawn by a layer, but they are stored differently: the walk folder stands for
 * two separate textures, the clip for one asset that holds its frames.
 */
const manifest: FilterManifest = {
  metadata: {},
  assets: {
    hat: { type: 'model3d', file: 'hat.glb' },
    walk: { type: 'sequence', folder: 'walk' },
    clip: { type: 'sequence', folder: 'clip' },
  },
  layers: ['walk', 'clip'].map((source) => ({ id: source, type: 'media', source })),
  chain: { passes: [{ id: 'glow', shaderFile: 'shaders/glow.frag' }] },
};
/**
 * Together 6000 bytes against the 1000 that the GIF is said to have had, which gives the "+5 KB
 * larger" below.
 */
const frames = [new Uint8Array(3000), new Uint8Array(3000)];
/**
 * Seven assets make six rows, as the two walk pictures share one. The last two have no entry in
 * the manifest and count as unused: 1024 and 0 bytes, so removing both saves 1 KB.
 */
const assets = [
  file('assets/hat.glb', 'model', 5000, { metadata: { convertedFrom: 'fbx' } }),
  file('assets/walk/1.png', 'texture', 2000),
  file('assets/walk/2.png', 'texture', 2000),
  file('assets/clip', 'sequence', 0, {
    name: 'clip (2 frames)',
    data: frames[0],
    frames,
    fps: 12,
    metadata: { fileSize: 1000, mimeType: 'image/gif', originalFileName: 'cat.gif' },
  }),
  file('shaders/glow.frag', 'shader', 40),
  file('assets/old.png', 'texture', 1024),
  file('assets/lost.png', 'texture', 0),
];

const row = (name: RegExp | string) => page.getByRole('option', { name });
/**
 * Exact, since "Rename" would otherwise also find "Rename file".
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const search = page.getByRole('searchbox', { name: 'Search these files' });
const confirm = vi.spyOn(window, 'confirm');

beforeEach(() => {
  startImporting();
  // The spy outlives a test, so its calls and any one-time answer are cleared before yes becomes
  // the standing answer.
  confirm.mockReset().mockReturnValue(true);
  useProjectStore
    .getState()
    .loadProject({ version: '1.0', name: 'Party', created: 1, modified: 1, manifest, assets });
  mount(<FilesPanel />);
});

test('each file shows its users, its cost and what its conversion did', async () => {
  await expect.element(page.getByRole('radio', { name: 'All 6' })).toBeChecked();
  await expect
    .element(page.getByRole('radio', { name: 'Fonts' }))
    .toHaveAttribute('aria-disabled', 'true');
  await expect.element(row(/^walk \(2 frames\)/)).toHaveTextContent('4 KB');
  await expect.element(row(/^lost/)).toHaveTextContent('No data');
  await expect.element(page.getByText(/^Removing all 2 saves 1 KB/)).toBeVisible();

  await row(/^clip \(2 frames\).*Larger/).click();
  const detail = page.getByRole('article');
  await expect.element(detail).toHaveTextContent('Sequence · 2 frames · 12 fps · from cat.gif');
  // Label and value are neighbouring elements, so their texts meet without a space.
  await expect.element(detail).toHaveTextContent('You gave us1000 B');
  await expect.element(detail).toHaveTextContent('assets/clip/ · 2 frames');
  await expect.element(detail).toHaveTextContent('This ships +5 KB larger');
  await expect.element(button('Replace')).toHaveAccessibleDescription(/^Import the new one/);
  await button('All files').click();
  // Going back puts the focus on the row that was open, not at the top of the list.
  await expect.element(row(/^clip/)).toHaveFocus();

  await row(/^hat/).click();
  await expect.element(detail).toHaveTextContent('You gave usnot recorded');
  await expect.element(detail).toHaveTextContent('Converted from hat.glb on import');
  await expect
    .element(button('Replace'))
    .toHaveAccessibleDescription(/takes the place of this one/);
  await expect.element(button('Rename')).toHaveAccessibleDescription(/only|shader files/);
});

test('search and kinds narrow the list down, also by package path', async () => {
  // The spaces and the capital must not matter. Only a path inside the package holds this text,
  // not the name of the clip.
  await search.fill(' Frame000002 ');
  await expect.element(row(/^clip/)).toBeVisible();
  expect(page.getByRole('option').elements()).toHaveLength(1);
  // The query still stands, so the shader has to pass both conditions and fails the search.
  await page.getByRole('radio', { name: 'Shaders' }).click();
  await expect.element(page.getByText('No file matches')).toBeVisible();
});

test('deleting asks, hands the focus on, and one undo brings all back', async () => {
  const before = openProject();
  await row(/^old/).click();
  confirm.mockReturnValueOnce(false);
  await button('Delete').click();
  // The very same object, so a declined question has not touched the store.
  expect(openProject()).toBe(before);
  await button('Delete').click();
  expect(confirm).toHaveBeenLastCalledWith('Delete old.png? It saves 1 KB from the package.');
  // Unused rows come last in the order, and this is the one after the deleted file.
  await expect.element(row(/^lost/)).toHaveFocus();
  await button(/^Remove it/).click();
  expect(assetNames()).not.toContain('lost.png');
  await expect.element(page.getByText('Not used')).not.toBeInTheDocument();

  const { undo } = useProjectStore.getState();
  // Goes back as many steps as it takes, without assuming how many the two deletions made.
  while (openProject().assets.length < assets.length) undo();
  await row(/^walk/).click();
  // Only the date is faked, so timers that the page and the test wait on keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1000 });
  await button('Delete').click();
  vi.useRealTimers();
  expect(confirm.mock.lastCall?.[0]).toMatch(/^walk is used by 1 thing: .*\n\n.*\n\nDelete anyway/);
  // The entry of the folder has to go with its pictures, though neither picture names it.
  expect(Object.keys(openProject().manifest.assets!)).toEqual(['hat', 'clip']);
  undo();
  // A single undo must return both textures and their shared entry.
  expect(openProject()).toMatchObject({ manifest, assets });
});

test('a shader takes a new name by keyboard; a refused one stays to be mended', async () => {
  await row(/^glow/).click();
  await button('Rename').click();
  const name = page.getByRole('textbox', { name: 'Shader filename' });
  await expect.element(name).toHaveFocus();
  await expect.element(button('Rename file')).toBeInViewport();
  // The old name is selected when the form opens, so typing replaces it. The slash gets the name
  // refused.
  await userEvent.keyboard('a/b{Enter}');
  await expect.element(name).toHaveAccessibleDescription(/filename only/);
  await name.fill('shine');
  await userEvent.keyboard('{Enter}');
  await expect.element(row(/^shine.frag/)).toHaveFocus();
  // The folder and the extension are kept although only "shine" was typed, and the pass follows
  // the file.
  expect(openProject().manifest.chain?.passes?.[0]?.shaderFile).toBe('shaders/shine.frag');
});

test('a running import shows, and a closed filter has no files', async () => {
  useTaskProgressStore.getState().set({ title: 'Importing', label: 'cat.gif', pct: 0.404 });
  await expect.element(page.getByRole('region', { name: 'Coming in' })).toHaveTextContent('40%');
  useTaskProgressStore.getState().set(null);
  useProjectStore.getState().clearProject();
  await expect.element(page.getByText('No filter open')).toBeVisible();
});
