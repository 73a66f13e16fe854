/*
 * Runs the whole wizard in a real browser and checks both what the author sees and what ends up in
 * the project store. The tests share that one store, so beforeEach gives them a new project with
 * five pictures, and some then change or clear it before they open the wizard. Most steps go
 * through accessible roles and names, which makes the labels part of what is tested. The created
 * shader is read from the onCreated mock or from the last pass in the manifest.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { HostApi } from '../../bridge/channels';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { ShaderWizard } from './ShaderWizard';

/**
 * Kept as a function and called anew for each look, because a state object taken earlier would not
 * show later changes.
 */
const store = useProjectStore.getState;
const button = (name: string | RegExp) => page.getByRole('button', { name });
const radio = (name: string | RegExp) => page.getByRole('radio', { name });
const checkbox = (name: string | RegExp) => page.getByRole('checkbox', { name });
const onCreated = vi.fn();
const onClose = vi.fn();

/**
 * Mounts the wizard with the shared mocks; props given by a test come last and so can replace
 * them.
 */
function open(props: Partial<Parameters<typeof ShaderWizard>[0]> = {}) {
  mount(<ShaderWizard onCreated={onCreated} onClose={onClose} {...props} />);
}

/**
 * Uses the name as the id, so a test can seed an asset by its file name. The four zero bytes are
 * no real picture, which is enough where just the listing and the order matter.
 */
const picture = (name: string): ProjectAsset => ({
  id: name,
  type: 'texture',
  name,
  data: new Uint8Array(4),
  metadata: {},
});

beforeEach(() => {
  vi.clearAllMocks();
  // The project has to exist before its assets are replaced, as loadProject is given a copy of it.
  // The first test relies on this set-up leaving nothing to undo.
  store().createNewProject('hat');
  const assets = ['a.png', 'b.png', 'c.png', 'd.png', 'e.png'].map(picture);
  store().loadProject({ ...store().project!, assets });
});

test('by keyboard alone, from the place to the file, and back with one undo', async () => {
  open();
  await expect.element(radio('Over everything')).toHaveAttribute('aria-checked', 'true');
  radio('Over everything').element().focus();
  // Focus starts on the selected last card, and the arrows move it up to the camera card. Enter
  // then confirms that card and leads on to the next step.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}');
  await expect.element(radio(/On the camera picture/)).toHaveFocus();
  await userEvent.keyboard('{Enter}');

  const name = page.getByLabelText('Called');
  await expect.element(name).toHaveValue('Colour adjustment');
  await expect.element(name).toHaveFocus();
  await userEvent.fill(name, 'My Glow!');
  // A name that was typed must outlast a change of starter, whereas the untouched one came from
  // the starter.
  await radio(/Motion trails/).click();
  await expect.element(name).toHaveValue('My Glow!');
  await expect.element(page.getByText('shaders/my_glow.frag')).toBeVisible();
  await button('Next').click();

  // Switches off something the starter requires, so that creating has to fail with an alert.
  await checkbox(/Its own last frame/).click();
  await button('Create and open').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/needs its own last frame/);
  // Nothing to undo means that the refused attempt wrote nothing to the project.
  expect(store().canUndo()).toBe(false);
  await button('Turn it back on').click();
  await button('Create and open').click();
  expect(onCreated).toHaveBeenCalledOnce();
  const { assetId, path, passId } = onCreated.mock.calls[0]![0];
  expect({ path, passId }).toEqual({ path: 'shaders/my_glow.frag', passId: 'my_glow' });
  expect(store().project?.assets.at(-1)?.id).toBe(assetId);
  store().undo();
  // One undo takes the assets from six back to five and leaves none to take, so the file and its
  // pass were added as a single step.
  expect([store().project?.assets.length, store().canUndo()]).toEqual([5, false]);
});

test('inputs keep the order arranged, and what a place needs stays on', async () => {
  // With the place locked, the first step is skipped and the count is out of two. The seeded b.png
  // is already the first input when the content step opens.
  open({ lockedAttach: 'bg', lockedStarterId: 't14', seedAssetId: 'b.png' });
  await expect.element(page.getByText('Step 1 of 2')).toBeVisible();
  await button('Next').click();
  await expect.element(checkbox(/^The person cut-out turns/)).toHaveAttribute('aria-disabled');

  await button('Add an image or sequence/video').click();
  await page.getByRole('menuitem', { name: /a\.png/ }).click();
  // The slots go from b, a to a, b. The uniform names are expected to follow the new places, so
  // a.png becomes u_input1 although it was added second.
  await button('Move a.png earlier').click();
  await button('Create and open').click();
  const { draft } = onCreated.mock.calls[0]![0];
  expect(draft.inputs).toMatchObject([
    { fileName: 'a.png', uniformName: 'u_input1' },
    { fileName: 'b.png', uniformName: 'u_input2' },
  ]);
});

test('a picture that a starter wants is imported on the spot, and no choice is lost', async () => {
  store().loadProject({ ...store().project!, assets: [] });
  const canvas = new OffscreenCanvas(2, 1);
  // A canvas without a context cannot be turned into a blob, so one is requested even though
  // nothing is drawn. The result is a real PNG, which the import can decode.
  canvas.getContext('2d');
  const data = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
  const openFile = async () => ({ filePath: '/horns.png', fileName: 'horns.png', data });
  // Stands in for the host's file dialog and answers at once with the PNG.
  window.hostApi = { openFile } as unknown as HostApi;
  open({ lockedAttach: 'camera', lockedStarterId: 't21' });
  await userEvent.fill(page.getByLabelText('Called'), 'Crown');
  await button('Next').click();
  await button('Create and open').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/^Choose an image/);
  await button('Import and add').click();
  await expect.element(page.getByText('1 added')).toBeVisible();
  await button('Create and open').click();
  // The window outlives this test, so the stub is taken away before the next one runs.
  delete window.hostApi;
  // The main input comes first and the picture second, under its file name without the extension.
  // The id shows that the typed name survived the failed attempt.
  expect(store().project?.manifest.chain?.passes?.at(-1)).toMatchObject({
    id: 'crown',
    inputs: [{ type: 'video' }, { type: 'asset', source: 'horns' }],
  });
});

test('a mask shader waits for artwork and takes four inputs', async () => {
  open({ lockedAttach: 'mask' });
  await button('Next').click();
  const create = button('Create and open');
  // The reason is checked through the accessible description, so it must reach screen readers and
  // not just the eye.
  await expect.element(create).toHaveAccessibleDescription(/Choose mask artwork/);
  await button(/^Face mask image/).click();
  await page.getByRole('option', { name: /a\.png/ }).click();
  await expect.element(create).not.toHaveAttribute('aria-disabled');
  const add = button('Add an image or sequence/video');
  // The picture already used as artwork is added here too: artwork does not count towards the four
  // inputs and does not block its file from being one of them.
  for (const name of ['a.png', 'b.png', 'c.png', 'd.png']) {
    await add.click();
    await page.getByRole('menuitem', { name }).click();
  }
  await expect.element(add).toHaveAccessibleDescription(/supports up to 4/);
  await button('Remove').first().click();
  await expect.element(page.getByText('3 added')).toBeVisible();
  // Removing a.png takes the focused button with it, so focus has to move to the row that takes
  // its place. That button is disabled, as b.png is now first, yet it must still be able to hold
  // focus.
  await expect.element(button('Move b.png earlier')).toHaveFocus();
});

test('how far back a shader looks begins at what the filter has, and is spoken', async () => {
  const { manifest } = store().project!;
  // Starts one below the upper end: the first press goes from 29 to 30 and the second has to stay
  // there, both in the spoken text and in the manifest.
  const metadata = { ...manifest.metadata, frameDelayCount: 29 };
  store().updateManifest({ ...manifest, metadata });
  open({ lockedAttach: 'camera' });
  await button('Next').click();
  await checkbox(/The colour frame from earlier/).click();
  await button('One frame further back').click();
  await button('One frame further back').click();
  const spoken = '30 frames back, the current frame before it fills.';
  await expect.element(page.getByText(spoken)).toHaveAttribute('aria-live', 'polite');
  await button('Create and open').click();
  expect(store().project?.manifest.metadata?.frameDelayCount).toBe(30);
});

test('without a project the wizard says what is missing', async () => {
  // Undoes part of beforeEach, so that the wizard opens with no project at all.
  store().clearProject();
  open({ lockedAttach: 'hair' });
  await button('Next').click();
  await expect
    .element(button('Create and open'))
    .toHaveAccessibleDescription('Open or create a project first.');
});

test('a value is declared in a dialog of its own, which Escape closes alone', async () => {
  open({ lockedAttach: 'post', lockedStarterId: 't8' });
  await button('Next').click();
  await button('Add a value').click();
  const dialog = page.getByRole('dialog', { name: 'Add a value' });
  // A locator looks its element up at each use, so this one also serves for the dialog that is
  // opened a second time below.
  const name = dialog.getByLabelText('Called');
  await expect.element(name).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  expect(onClose).not.toHaveBeenCalled();

  await button('Add a value').click();
  await userEvent.fill(name, 'amount');
  const error = dialog.getByText('This pass already has a Amount. Pick another name.');
  // The message is in one place while the author is still typing and in two once the field has
  // lost focus.
  expect(error.elements()).toHaveLength(1);
  await userEvent.tab();
  await vi.waitFor(() => expect(error.elements()).toHaveLength(2));
  await userEvent.fill(name, 'Rim light');
  await dialog.getByRole('radio', { name: 'Colour' }).click();
  // Two digits are no complete colour, so the value cannot be added yet.
  await userEvent.fill(dialog.getByLabelText('Colour, as hex'), '#12');
  await expect.element(button('Add it')).toHaveAttribute('aria-disabled');
  await userEvent.fill(dialog.getByLabelText('Colour, as hex'), '#123456');
  // Puts focus back into the name field, because Enter is to submit from there.
  await name.click();
  await userEvent.keyboard('{Enter}');
  await button('Create and open').click();
  const { uniforms } = store().project!.manifest.chain!.passes!.at(-1)!;
  // The typed "Rim light" turns into the identifier rimLight, and a colour is written as a vec3.
  expect(uniforms?.at(-1)).toMatchObject({ name: 'rimLight', type: 'vec3' });
});
