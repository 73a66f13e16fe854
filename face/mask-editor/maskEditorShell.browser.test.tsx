/*
 * Drives the mask editor in a real browser, through its buttons, keyboard and pointer, and checks
 * the result in the stores and in the pixels of the built texture. Each test starts with a new
 * project and a mounted host, opens the editor itself, and often leaves and reopens it to see what
 * survives a session. Pictures are plain colours, so a single pixel tells which source reached the
 * texture. Builds run asynchronously, so the tests wait for a status text or poll the stores
 * before reading pixels.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FaceMaskBlock } from '../../document/filterManifest';
import { findMaskTexture } from '../../document/manifest/faceMask';
import type { ProjectAsset } from '../../document/projectRecord';
import { contentsToSave } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { getMaskCompositeCanvas } from '../mask/composite';
import { useFaceMaskStore } from '../mask/faceMaskStore';
import { useMaskEditor } from '../mask/maskEditor';
import { decodePng, pixelAt, pngOf } from '../mask/testing/pixels';
import FaceMaskEditorHost from './FaceMaskEditorHost';
// The host loads it on demand, which takes a busy machine longer than a test may.
import './MaskEditorShell';

/**
 * Read anew on each call, since the store replaces the project object when it changes; a kept
 * reference serves as the "before" state.
 */
const project = () => useProjectStore.getState().project!;
const maskBlock = () => project().manifest.metadata?.faceMask;
const editor = () => useMaskEditor.getState();
const button = (name: string | RegExp) => page.getByRole('button', { name });
const frame = page.getByRole('dialog', { name: 'Face mask · mask editor' });

/**
 * The toolbar is awaited because the shell is loaded on demand, and the steps that follow need it
 * in place.
 */
async function openEditor() {
  useFaceMaskStore.getState().openEditor();
  await expect.element(page.getByRole('toolbar', { name: 'Mask tools' })).toBeVisible();
}

/**
 * Only works where leaving raises no question; the tests that expect one click through it
 * themselves.
 */
async function leaveEditor() {
  await button('Back to the filter').click();
  await expect.element(frame).not.toBeInTheDocument();
}

/**
 * Adds a one-colour texture to the project and, if a block is given, points the mask at it. The
 * asset goes in first so that the block never names a file the project lacks.
 */
async function addPicture(id: string, colour: string, block?: FaceMaskBlock) {
  const asset: ProjectAsset = {
    id,
    type: 'texture',
    name: `${id}.png`,
    originalPath: `assets/${id}.png`,
    data: await pngOf(colour),
    metadata: {},
  };
  useProjectStore.getState().addAsset(asset);
  if (block) useProjectStore.getState().patchFaceMaskConfig(block);
}

/**
 * Plays a horizontal drag at half height, with `from` and `to` as fractions of the width. On a
 * view 400 wide, 0.5 to 0.55 presses at 200, passes 210 and lets go at 220.
 */
function dragOver(view: string, from: number, to: number): void {
  const element = page.getByRole('img', { name: view }).element();
  // Events go to the canvas inside the view where there is one, and are measured against its own
  // box.
  const target = element.querySelector('canvas') ?? element;
  const { left, top, width, height } = target.getBoundingClientRect();
  const send = (type: string, along: number, buttons: number) =>
    target.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        pointerId: 1,
        buttons,
        clientX: left + width * along,
        clientY: top + height / 2,
      }),
    );
  send('pointerdown', from, 1);
  send('pointermove', (from + to) / 2, 1);
  send('pointermove', to, 1);
  // No button is held any more on release, hence 0 where the earlier events send 1.
  send('pointerup', to, 0);
}

beforeEach(async () => {
  // The stores are modules shared by all tests here, so project, view and tool are put back before
  // each one.
  useProjectStore.getState().createNewProject('mask');
  editor().setView('face');
  editor().setTool('brush');
  mount(<FaceMaskEditorHost />);
});

test('paint on the face lands where the ray meets it, and discarding leaves no trace', async () => {
  const before = project();
  await openEditor();
  await button('Start painting').click();
  // The drag is repeated inside the poll, because an early one may come before the face view is
  // ready to take it.
  await expect
    .poll(() => {
      dragOver('The mask on the face', 0.5, 0.55);
      return editor().paintedSinceOpen;
    })
    .toBe(true);
  // The nose, in the middle of the layout.
  expect(pixelAt(getMaskCompositeCanvas(1024), 0.5, 0.5)[3]).toBeGreaterThan(100);
  await expect.poll(() => maskBlock()?.textureFile).toBe('assets/facemask_composite.png');

  // Leaving with paint raises a question. Escape must dismiss only the question and keep the
  // editor open, which is why the same button can be clicked again.
  await button('Back to the filter').click();
  await userEvent.keyboard('{Escape}');
  await button('Back to the filter').click();
  await button('Discard the paint').click();
  await expect.element(frame).not.toBeInTheDocument();
  // Discarding must undo everything the session wrote: the composite asset, the manifest entry and
  // the saved mask document.
  expect(project().assets).toEqual(before.assets);
  expect(project().manifest).toEqual(before.manifest);
  expect((await contentsToSave(project())).faceMaskDoc).toBeUndefined();
});

test('the texture from before stays under the paint in later sessions, but not in the next project', async () => {
  // The block gives the bare file name here, while the asset's path is `assets/old.png`.
  await addPicture('old', '#ff0000', { enabled: true, textureFile: 'old.png' });
  await openEditor();
  await expect.element(page.getByText('base texture · from the old project')).toBeVisible();
  await button('Add a paint layer').click();
  await leaveEditor();
  expect(maskBlock()).toMatchObject({ flipUvY: false, uvMode: 'canonical' });
  // The added paint layers are empty, so the colour near the corner can come only from the texture
  // underneath.
  const shown = async () => pixelAt(await decodePng(findMaskTexture(project())!.data!), 0.1, 0.1);
  expect(await shown()).toEqual([255, 0, 0, 255]);

  // Saving and loading again shows that the base texture travels with the saved contents and is
  // still there when a later session rebuilds.
  const saved = await contentsToSave(project());
  useProjectStore.getState().loadProject({ ...saved, version: '1.0', created: 5, modified: 5 });
  await openEditor();
  await button('Add a paint layer').click();
  // The build has caught up with the latest change once these two agree; reading the texture
  // sooner could return the previous one.
  await expect.poll(() => editor().builtAt === editor().dirty).toBe(true);
  expect(await shown()).toEqual([255, 0, 0, 255]);

  // The next project uses the same asset id and file name with another colour, so red here would
  // mean that the base was carried over from the project before.
  useProjectStore.getState().createNewProject('next');
  await addPicture('old', '#0000ff', { enabled: true, textureFile: 'old.png' });
  await openEditor();
  await button('Add a paint layer').click();
  await expect.poll(() => editor().builtAt === editor().dirty).toBe(true);
  expect(await shown()).toEqual([0, 0, 255, 255]);
});

test('looking at a mask changes nothing, and a clip gives way to a still picture only when asked', async () => {
  const frames = [await pngOf('#ff0000'), await pngOf('#0000ff')];
  const clip = { id: 'clip', name: 'clip', originalPath: 'assets/clip', metadata: {} } as const;
  useProjectStore.getState().addAsset({ ...clip, type: 'sequence', data: frames[0], frames });
  useProjectStore.getState().patchFaceMaskConfig({ enabled: true, textureFile: 'assets/clip' });
  // Setting up the clip may mark the project as changed, so the flag is cleared; if it is set
  // later, looking at the mask did it.
  useProjectStore.getState().setDirty(false);
  const before = project();
  await openEditor();
  await expect.element(page.getByText('base texture · from the old project')).toBeVisible();
  await leaveEditor();
  // Identity, not equality: opening and leaving must not even produce a new project object.
  expect(project()).toBe(before);
  expect(useProjectStore.getState().isDirty).toBe(false);

  await openEditor();
  await button('Add a paint layer').click();
  await button('Not yet').click();
  // Asked once, the author paints on in peace.
  await button('Add a paint layer').click();
  await expect.element(page.getByText('The face still plays the clip')).toBeVisible();
  // Run directly to show that, once "Not yet" was answered, another rebuild leaves nothing
  // pending.
  await editor().runRebuild();
  expect(editor().pending).toBeNull();
  // The painted layers are saved in the mask document while the manifest still points at the clip,
  // so postponing the answer loses neither.
  const { manifest, faceMaskDoc } = await contentsToSave(project());
  expect([manifest, faceMaskDoc]).toMatchObject([
    before.manifest,
    { layers: [{ kind: 'base' }, { kind: 'paint' }, { kind: 'paint' }] },
  ]);
  await button('Back to the filter').click();
  await button('Keep the clip, drop my changes').click();
  await expect.element(frame).not.toBeInTheDocument();
  expect(project()).toBe(before);

  await openEditor();
  await button('Add a paint layer').click();
  await button('Make it still').click();
  await expect.element(page.getByText('Mask synced')).toBeVisible();
  await leaveEditor();
  expect(maskBlock()?.textureFile).toBe('assets/facemask_composite.png');
});

test('a mask that came with a template stays under what is painted on it, and returns when its layer does', async () => {
  // The template's texture already has the id and path the editor uses for its own composite, so a
  // build could overwrite the very picture it needs as its base.
  await addPicture('facemask_composite', '#ff0000', {
    enabled: true,
    textureFile: 'assets/facemask_composite.png',
  });
  await openEditor();
  await button('Add a paint layer').click();
  await expect.poll(() => editor().builtAt === editor().dirty).toBe(true);
  // The composite takes the place of the existing asset and doesn't add a second one.
  expect(project().assets).toHaveLength(1);
  const texture = await decodePng(findMaskTexture(project())!.data!);
  expect(pixelAt(texture, 0.1, 0.1)).toEqual([255, 0, 0, 255]);

  await leaveEditor();
  // Drops only the reference, leaving the asset and the painted layers, so that "Rebuild it" has
  // to restore the link.
  useProjectStore.getState().patchFaceMaskConfig({ textureFile: undefined });
  await openEditor();
  await button('Rebuild it').click();
  await expect.poll(() => maskBlock()?.textureFile).toBe('assets/facemask_composite.png');
});

test('the keyboard chooses and moves layers and tools, but never while typing', async () => {
  const names = () => editor().doc.layers.map(({ name }) => name);
  const row = (name: string) => page.getByRole('option', { name });
  await openEditor();
  await expect.element(page.getByText('Choose or add a paint layer first')).toBeVisible();
  await button('Start painting').click();
  await expect.element(row('Paint 1')).toHaveFocus();
  await button('Add a paint layer').click();
  (row('Paint 2').element() as HTMLElement).focus();
  // The list shows the last layer of the array at the top, so going down from Paint 2 reaches
  // `layers[0]`, which is Paint 1.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect(editor().activeLayerId).toBe(editor().doc.layers[0]?.id);
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}');
  // Alt with an arrow moves the chosen layer: up in the list means later in the array, so Paint 1
  // now comes last.
  expect(names()).toEqual(['Paint 2', 'Paint 1']);
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}');
  expect(names()).toEqual(['Paint 1', 'Paint 2']);

  // The space bar also pans.
  await userEvent.keyboard('e ');
  expect(editor().tool).toBe('eraser');
  await button('Add a value').click();
  // These letters must reach the name field and not the tool shortcuts, so the eraser has to stay
  // chosen.
  await userEvent.keyboard('Bevel{Enter}');
  expect(editor().tool).toBe('eraser');
  await expect.element(page.getByText('float bevel')).toBeVisible();
  // The form is gone after submitting, and focus must land on the button that takes its place.
  await expect.element(button('Add a value')).toHaveFocus();
});

test('the shader’s values are the layer’s own, and steps for undo that leave the mask alone', async () => {
  const values = () => maskBlock()?.values?.map((value) => value.default);
  const speed = { id: 'a', symbol: 'speed', type: 'float', default: 0.5, displayName: 'Speed' };
  const centre = {
    id: 'b',
    symbol: 'centre',
    type: 'vec2',
    default: [0.5, 0.5],
    displayName: 'At',
  };
  useProjectStore.getState().patchFaceMaskConfig({ values: [speed, centre] });
  await openEditor();
  // Taken before any edit and compared at the end, to prove that changing values never asks for a
  // new mask texture.
  const { dirty } = editor();
  await page.getByRole('slider', { name: 'Speed' }).click();
  // End takes the slider to its maximum, which the check below expects to be 1.
  await userEvent.keyboard('{End}');
  await page.getByRole('spinbutton', { name: 'At Y' }).fill('0.25');
  await userEvent.keyboard('{Enter}');
  expect(values()).toEqual([1, [0.5, 0.25]]);
  await button('Remove Speed').click();
  expect(values()).toEqual([[0.5, 0.25]]);
  // Undoes until nothing is left, as the number of steps isn't fixed; the limit of nine keeps a
  // faulty `canUndo` from looping forever.
  for (let step = 0; editor().canUndo && step < 9; step += 1) await button('Undo').click();
  expect(values()).toEqual([0.5, [0.5, 0.5]]);
  await button('Redo').click();
  expect(values()?.[0]).not.toBe(0.5);
  expect(editor().dirty).toBe(dirty);
});

test('a failed build leads to a replacement, and is tried again only after a change', async () => {
  await addPicture('new', '#00ff00');
  await openEditor();
  // No asset has the id `gone`, so the build fails and the message names the layer.
  editor().addArtworkLayer('gone', 'Butterfly');
  await expect.element(page.getByText(/Butterfly is not on disk/)).toBeVisible();
  // Dismissing hides the message but not the failed state, so the status text and "Replace" must
  // still be there.
  await button('Dismiss').click();
  await expect.element(page.getByText('Couldn’t rebuild the mask texture')).toBeVisible();
  await button('Replace').click();
  await page.getByRole('option', { name: 'new.png' }).click();
  await expect.element(page.getByText('Mask synced')).toBeVisible();
  const texture = findMaskTexture(project())!.data!;
  expect(pixelAt(await decodePng(texture), 0.5, 0.5)).toEqual([0, 255, 0, 255]);

  const { assets } = project();
  await leaveEditor();
  const newer = await pngOf('#0000ff');
  // Swaps the picture's bytes directly in the store while the editor is closed, keeping its id, so
  // the texture is out of date when the editor opens again.
  useProjectStore.setState({
    project: {
      ...project(),
      assets: assets.map((asset) => (asset.id === 'new' ? { ...asset, data: newer } : asset)),
    },
  });
  await openEditor();
  await expect.element(page.getByText('The face still shows the earlier picture')).toBeVisible();
  // The same data object as before shows that opening alone didn't rebuild; that waits for the
  // button below.
  expect(findMaskTexture(project())!.data).toBe(texture);
  await button('Rebuild it').first().click();
  await expect.element(page.getByText('Mask synced')).toBeVisible();
  const rebuilt = await decodePng(findMaskTexture(project())!.data!);
  expect(pixelAt(rebuilt, 0.5, 0.5)).toEqual([0, 0, 255, 255]);
});
