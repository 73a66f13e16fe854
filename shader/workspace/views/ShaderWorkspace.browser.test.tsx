/*
 * Runs the whole workspace in a real browser against the real project store, with window.confirm
 * and onClose replaced by mocks. Each test starts from one project: a shader that a pass uses, a
 * second one that no pass uses, and a picture. The tests act through the page as a user would,
 * then compare what the editor shows with what the store holds. Checks run after a delay, so page
 * expectations are awaited, while store reads after an edit are direct.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { assetText } from '../../../document/parameters/textFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { isAnyEditorUnsaved, storeDrafts } from '../../../document/session/sessionParts';
import { useProjectStore } from '../../../document/store/projectStore';
import { mount } from '../../../ui/testing/mount';
import { ShaderWorkspace } from './ShaderWorkspace';

/**
 * Called anew for each read, since a project taken from the store earlier would not show later
 * edits.
 */
const store = useProjectStore.getState;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const text = (words: string | RegExp) => page.getByText(words);
const source = (name = 'glow') => page.getByRole('textbox', { name: `${name}.frag source` });
/**
 * Reads the stored asset, not the editor, so it tells whether typed text was really saved.
 */
const storedText = (id = 'glow') =>
  assetText(store().project!.assets.find((one) => one.id === id)!);
const passInputs = () => store().project?.manifest.chain?.passes?.[0]?.inputs;

const shader = (id: string, code: string): ProjectAsset => ({
  id,
  type: 'shader',
  name: `${id}.frag`,
  originalPath: `shaders/${id}.frag`,
  data: new TextEncoder().encode(code),
  metadata: {},
});
const picture: ProjectAsset = {
  id: 'art',
  type: 'texture',
  name: 'art.png',
  originalPath: 'assets/art.png',
  data: new Uint8Array(4),
  metadata: {},
};
const plain = '#include "kelvra_generated.glsl"\nvoid main() { out_colour = sampleScene(uv); }\n';

/** Declines by itself, so that a question nobody expects fails the test. */
const confirm = vi.spyOn(window, 'confirm');
const onClose = vi.fn();

beforeEach(() => {
  // The answer is set again for each test, because one of them changes it to true.
  confirm.mockReset().mockReturnValue(false);
  onClose.mockReset();
  store().createNewProject('glow');
  const { project } = store();
  // The new project serves as a base; its manifest parts and assets are replaced here. No pass
  // names spare.frag, which makes it the file that is not referenced.
  store().loadProject({
    ...project!,
    manifest: {
      ...project!.manifest,
      assets: { art: { type: 'image', file: 'assets/art.png' } },
      chain: { passes: [{ id: 'glow', shaderFile: 'shaders/glow.frag' }] },
      metadata: {},
    },
    assets: [shader('glow', plain), shader('spare', plain), picture],
  });
});

const open = () => mount(<ShaderWorkspace assetId="glow" onClose={onClose} />);

async function typeAtEnd(code: string) {
  await source().click();
  // The keyboard call reads { and [ as the start of a key name, and a doubled one as the character
  // itself. So '() { return' is sent as '() {{ return'. Control and End first put the cursor
  // behind the last line.
  await userEvent.keyboard(`{Control>}{End}{/Control}${code.replace(/[{[]/g, '$&$&')}`);
}

test('a text with errors is kept and not stored; the fix leads to a save', async () => {
  open();
  await expect.element(source()).toHaveFocus();
  await expect.element(text('Compiled')).toBeVisible();
  await typeAtEnd('float chin() { return facePoint(152).y; }');
  await expect.element(text(/^\d errors?$/)).toBeVisible();
  await expect.element(text(/^glow\.frag:3 — /).first()).toBeVisible();
  await userEvent.keyboard('{Control>}s{/Control}');
  expect(await storeDrafts()).toBe(false);
  // The shortcut tried to save, but a text with errors neither closes the window nor reaches the
  // store.
  expect([onClose.mock.calls.length, storedText()]).toEqual([0, plain]);

  await button('Turn it on').first().click();
  await expect.element(button('It is on now').first()).toHaveFocus();
  await expect.element(text('Face landmarks and pose')).toBeVisible();
  // No wait for the delayed check is needed here, as saving checks the text itself.
  await button('Save and compile').click();
  expect(onClose).toHaveBeenCalledOnce();
  expect(isAnyEditorUnsaved()).toBe(false);
  // The stored text ends in a line break that was not typed.
  expect(storedText()).toBe(`${plain}float chin() { return facePoint(152).y; }\n`);
});

test('typed text outlives edits from elsewhere, and is never dropped unasked', async () => {
  open();
  await expect.element(text('Compiled')).toBeVisible();
  // Another text of the same length.
  store().setAssetText('glow', plain.replace('uv', 'vu'));
  // Nothing has been typed yet, so the editor takes over the text from the store.
  await expect.element(source()).toHaveTextContent('sampleScene(vu)');
  await typeAtEnd('// mine');
  // Now the draft holds typed text, and the same kind of edit must raise the notice instead of
  // replacing it.
  store().setAssetText('glow', '// theirs');
  await expect.element(text(/changed elsewhere while you were typing/)).toBeVisible();
  await expect.element(source()).toHaveTextContent('// mine');
  // The accessible name joins the file name and the place beside it. The mock answers no, so the
  // file stays open.
  await button('spare.frag not referenced').click();
  expect(confirm).toHaveBeenCalledOnce();
  await expect.element(source()).toHaveTextContent('// mine');
  expect(isAnyEditorUnsaved()).toBe(true);

  confirm.mockReturnValue(true);
  await button('spare.frag not referenced').click();
  await expect.element(source('spare')).toBeVisible();
  await expect.element(text(/not referenced by any pass$/)).toBeVisible();
  // A value is written into a pass, and this file has none.
  await expect.element(button('Add a value')).toHaveAttribute('aria-disabled', 'true');
});

test('files and values are wired at once, and the brief names them', async () => {
  open();
  await button('Add AI brief to file').click();
  await expect.element(source()).toHaveFocus();
  await expect.element(source()).toHaveTextContent('None. No image or sequence/video assets');
  await button('Add existing').click();
  await page.getByRole('menuitem', { name: /art\.png/ }).click();
  expect(passInputs()).toEqual([{ type: 'asset', uniformName: 'u_input1', source: 'art' }]);
  // Nobody pressed the brief button again: the changed input alone had the brief rewritten.
  await expect.element(source()).toHaveTextContent('input 0: u_input1 -> art (image)');
  await expect.element(page.getByRole('button', { name: /^Asset for u_input1/ })).toBeVisible();
  await button('Remove').click();
  expect(passInputs()).toEqual([]);

  await button('Add a value').click();
  await userEvent.fill(page.getByLabelText('Called'), 'Sparkle');
  await button('Add it').click();
  await expect.element(text('Sparkle')).toBeVisible();
  // The label 'Sparkle' became the uniform name 'sparkle'. Further fields of the uniform are not
  // compared.
  expect(store().project?.manifest.chain?.passes?.[0]?.uniforms).toMatchObject([
    { name: 'sparkle', type: 'float', default: 0.5 },
  ]);
});

test('the reference closes on Escape, the workspace stays; a refused copy says so', async () => {
  open();
  await button('Uniform reference').click();
  const sheet = page.getByRole('dialog', { name: 'What this shader can call' });
  await expect.element(sheet.getByText('vec4 sampleScene(vec2 uv)')).toBeVisible();
  // Both ways of copying are made to fail once, so that no fallback can succeed.
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('no'));
  vi.spyOn(document, 'execCommand').mockReturnValueOnce(false);
  await button('Copy for AI').click();
  await expect.element(sheet.getByText(/^The clipboard refused/)).toBeVisible();
  await sheet.getByRole('radio', { name: 'The generated header' }).click();
  await expect.element(sheet.getByText('#version 300 es')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(sheet).not.toBeInTheDocument();
  // One Escape must reach the sheet alone and not the workspace beneath it.
  expect(onClose).not.toHaveBeenCalled();
});

test('a project without shaders offers to make one', async () => {
  // Replaces the project from beforeEach, so the empty id finds no file to open.
  store().createNewProject('empty');
  const onOpenWizard = vi.fn();
  mount(<ShaderWorkspace assetId="" onClose={onClose} onOpenWizard={onOpenWizard} />);
  await button('New shader').click();
  expect(onOpenWizard).toHaveBeenCalledOnce();
});
