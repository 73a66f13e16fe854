/*
 * Drives the code panel in a browser against the real project store. A test puts scripts or
 * manifest entries into a fresh project, mounts the panel and works it by role and label, as a
 * user would. It then checks what the page says and, in most cases, what the store holds, since an
 * edit counts only once it has reached the manifest or the script.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../../document/filterManifest';
import { assetText } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { useScriptEditorRequest } from '../editor/scriptEditorRequest';
import { CodePanel } from './CodePanel';

const store = useProjectStore.getState;
const manifest = () => store().project!.manifest;
/**
 * Merges only the top level: a key that is passed replaces the old one whole. That is why the
 * tests that set a script for the game spread the present game block first.
 */
const edit = (changes: object) =>
  store().updateManifest({ ...manifest(), ...changes } as FilterManifest);
const scriptText = () => assetText(store().project!.assets.find(({ type }) => type === 'script')!);

/**
 * Adds the file but does not make the game start it; a test that needs that sets the script in the
 * game block itself.
 */
function addScript(text: string) {
  const script: ProjectAsset = {
    id: 'main',
    type: 'script',
    name: 'main.lua',
    originalPath: 'scripts/main.lua',
    data: new TextEncoder().encode(text),
    metadata: {},
  };
  store().addAsset(script);
}

/** Quick edits fold into one undo step. */
const later = () => vi.setSystemTime(Date.now() + 1000);

// Only the date is faked. Timers stay real, so that waiting for elements still works, while the
// clock can be moved on between edits.
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  store().createNewProject('game');
});
afterEach(() => vi.useRealTimers());

const button = (name: string | RegExp) => page.getByRole('button', { name });
const row = (name: string | RegExp) => page.getByRole('option', { name });
const box = (name: string) => page.getByRole('textbox', { name });

test('a value is added, renamed everywhere, refused a taken name, and undone', async () => {
  addScript('kelvra.render.setFloat("value", 1)\nfunction onUpdate(dt) end');
  mount(<CodePanel />);
  await button('Add a value').click();
  await expect.element(row(/^value/)).toHaveAttribute('aria-selected', 'true');
  await expect.element(box('Name')).toHaveFocus();
  await userEvent.fill(box('Name'), 'glow');
  // Escape has to drop the typed name before Tab leaves the field, because leaving it would
  // otherwise commit the name, as it tries to further down.
  await userEvent.keyboard('{Escape}');
  await userEvent.tab();
  expect(scriptText()).toContain('"value"');

  // Sets the rename apart from the adding of the value, so that the undo below takes back the
  // rename alone.
  later();
  await userEvent.fill(box('Name'), 'glow');
  await userEvent.keyboard('{Enter}');
  expect(scriptText()).toContain('setFloat("glow", 1)');
  await expect.element(row(/^glow/)).toHaveAttribute('aria-selected', 'true');
  later();
  store().undo();
  expect(scriptText()).toContain('"value"');
  store().redo();

  // The redo has brought “glow” back, so a second value can't have that name. The refused text
  // stays in the field to be corrected.
  await button('Add a value').click();
  await userEvent.fill(box('Name'), 'glow');
  await userEvent.tab();
  await expect.element(page.getByText(/“glow” is already declared/)).toBeVisible();
  await expect.element(box('Name')).toHaveValue('glow');
});

test('reactions of scripts and layers are counted, too', async () => {
  // Two handlers in the script and one trigger on the layer make the three reactions.
  addScript('function onTap(x, y) end\nfunction onFaceLost() end');
  edit({ layers: [{ id: 'a', type: 'media', triggers: [{ when: 'wink' }] }] });
  mount(<CodePanel />);
  await expect.element(page.getByText('3 reactions in this project')).toBeVisible();
});

test('a new value takes the name of a uniform, a used one does not', async () => {
  const uniforms = [{ name: 'glow' }, { name: 'edge' }];
  edit({ chain: { passes: [{ id: 'neon', shader: '', uniforms }] } });
  mount(<CodePanel />);
  await button('Add a value').click();
  await userEvent.fill(box('Name'), 'glow');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Used by neon shader.')).toBeVisible();
  // By now the value feeds the uniform “glow”. Another rename would cut that link, so it is
  // refused, although “edge” is a uniform just as “glow” was.
  await userEvent.fill(box('Name'), 'edge');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText(/“edge” is already used by neon shader/)).toBeVisible();
  // The refused name has left no trace: the value is still “glow”, and the uniforms are as they
  // were.
  expect(manifest()).toMatchObject({
    metadata: { parameters: [{ name: 'glow', displayName: 'Glow' }] },
    chain: { passes: [{ uniforms }] },
  });
});

test('a look at a value does not round it', async () => {
  // The numbers don't fit the step of 0.01: 0.005 is half a step, and 1.2345 has more digits. A
  // field that wrote back a rounded number would change at least one of them.
  const value = {
    name: 'glow',
    type: 'float',
    default: 0.005,
    min: 0.001,
    max: 1.2345,
    step: 0.01,
  };
  edit({ metadata: { parameters: [value] } });
  mount(<CodePanel />);
  await row(/^glow/).click();
  await page.getByRole('spinbutton', { name: 'Lowest' }).click();
  // Leaving a field is a chance to write it back, so the focus moves on through several of them.
  for (let field = 0; field < 4; field += 1) await userEvent.tab();
  expect(manifest().metadata?.parameters).toEqual([value]);
});

test('a name that is half typed ends with its filter', async () => {
  mount(<CodePanel />);
  await button('Add a value').click();
  await userEvent.fill(box('Name'), 'glow');
  store().createNewProject('next');
  // The next project has a value with the very name that the new one had before, so a leftover
  // draft or selection would land on it.
  edit({ metadata: { parameters: [{ name: 'value', type: 'float' }] } });
  await expect.element(row(/^value/)).toHaveAttribute('aria-selected', 'false');
  expect(manifest().metadata?.parameters).toMatchObject([{ name: 'value' }]);
});

test('of two declarations with one name, the one that is shown changes', async () => {
  // The name stands both in the metadata, as a colour, and in the manifest's own list, bound to a
  // layer. An edit that went by name alone could reach the wrong one.
  const colour = { name: 'tint', type: 'vec3', default: [1, 1, 1] };
  edit({
    metadata: { parameters: [colour] },
    parameters: [
      { name: 'tint', type: 'float', layerId: 'a', property: 'opacity', min: 0, max: 1 },
    ],
    layers: [{ id: 'a' }, { id: 'b' }],
  });
  mount(<CodePanel />);
  await row(/^tint/).first().click();
  // Half a colour counts already: 80 in hex is 128 for red, and the missing green and blue are 0.
  // The field must keep the text as typed and not complete it under the user's hands.
  await userEvent.fill(box('Colour'), '#80');
  await expect.element(box('Colour')).toHaveValue('#80');
  expect(manifest().metadata?.parameters).toMatchObject([{ default: [128 / 255, 0, 0] }]);

  await button(/^Drives/).click();
  await row('b').click();
  expect(manifest().parameters).toMatchObject([{ name: 'tint', layerId: 'b' }]);
  await button('Remove').last().click();
  // With its last entry gone the list itself is gone, not left empty, while the colour of the same
  // name stays.
  expect(manifest().parameters).toBeUndefined();
  expect(manifest().metadata?.parameters).toHaveLength(1);
});

test('a script that Lua can’t read has a problem, and does not count as running', async () => {
  addScript('function onUpdate(dt)\n  if dt then\nend');
  // The script is set as the one to start, so that its row would say so if the problem did not
  // come first.
  edit({ game: { ...manifest().game, script: 'main.lua' } });
  mount(<CodePanel />);
  await expect.element(page.getByText(/^line 3 — 'end' expected/)).toBeVisible();
  await expect.element(row(/^main.lua/)).toHaveTextContent(/1 problem$/);
});

test('a game says which texts nobody sees, and creates their layers', async () => {
  addScript(
    'kelvra.ui.setScore(1)\nkelvra.ui.setStatus("a")\nkelvra.ui.setScor(1)\nfunction onUpdate(dt) end',
  );
  mount(<CodePanel />);
  await expect.element(row(/^main.lua Ships, but nothing runs it · 4 lines/)).toBeVisible();
  await button('Make it a game').click();
  // The score gets a parameter name of its own, “points”; the status has none and falls back to
  // “statusText”. The layers created below have to follow both.
  edit({ game: { ...manifest().game, script: 'main.lua', ui: { scoreText: 'points' } } });
  await expect.element(row(/^main.lua Starts the filter/)).toBeVisible();
  await expect.element(page.getByText(/^line 3 — kelvra.ui.setScor does not exist/)).toBeVisible();
  await expect.element(page.getByText('2 not shown')).toBeVisible();
  await button('Create the 2 missing text layers').click();
  await expect.element(page.getByText('2 not shown')).not.toBeInTheDocument();
  expect(manifest().layers?.map(({ text }) => text)).toEqual([
    '$PARAM(points)',
    '$PARAM(statusText)',
  ]);
  // The panel doesn't open the editor itself here; a click leaves the asset's id as a request in a
  // store.
  await row(/^main.lua/).click();
  expect(useScriptEditorRequest.getState().requestedAssetId).toBe('main');
});

test('a template fills itself from the project, keeps what was typed, and goes to the end', async () => {
  mount(<CodePanel />);
  await button('New script').click();
  await button(/^From a template/).click();
  const write = button('Write it and open');
  await expect.element(page.getByText('Missing: An image asset.')).toBeVisible();
  // Two images, so that the template can fill its gap by itself and there is still another one to
  // choose.
  edit({ assets: { bird: { type: 'texture' }, pipe: { type: 'texture' } } });
  await expect.element(page.getByText(/main.lua already defines onStart, onUpdate/)).toBeVisible();
  // Takes the second image by hand. Going to another template and back must not lose that choice,
  // which the “pipe” in the written script proves.
  await button(/^An image asset/).click();
  await row('pipe').click();
  await page.getByRole('radio', { name: /^Empty handler/ }).click();
  await page.getByRole('radio', { name: /^When tapped, show/ }).click();
  await write.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The empty handler still opens the file, and the template follows its last “end” after a blank
  // line, so nothing was overwritten.
  expect(scriptText()).toMatch(/^-- An empty handler\.[\s\S]*end\n\n-- Show or hide an image/);
  expect(scriptText()).toContain('kelvra.sprite.create("pipe", {');
});
