import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readProjectFile } from '../document/projectFile/projectFile';
import { riggedPlate } from '../scene/viewport/testing/sampleModels';
import { setUpDesk } from './desk';
import { noticed } from './notices';
import { button, dropFiles } from './steps';

const desk = setUpDesk();

const manifestIn = async (path: string) => (await readProjectFile(readFileSync(path))).manifest;

test('a filter made in the classic editor is saved, found again, and shipped', async () => {
  const filePath = join(desk.folder, 'Ears.kelvraproj');
  const packagePath = join(desk.folder, 'Ears.kelvra');
  const userData = join(desk.folder, 'user');
  const options = { env: { KELVRA_PAGE: 'ui=classic' }, userData };
  let studio = await desk.launch(options);
  let { page } = studio;
  await page.getByRole('button', { name: /Create New Filter/ }).click();
  // The 3D view has tests of its own, and leaves a busy machine little time for anything else.
  await button(page, '⊞ Panels').click();
  await page.getByRole('menuitem', { name: 'Viewport' }).click();
  await dropFiles(button(page, 'PNG Sequence'), {
    'ear.glb': riggedPlate(),
    'tail.glb': riggedPlate(),
    'sky.png': readFileSync('public/logo.png'),
  });
  // One after another, each with its own choices.
  await page.getByRole('dialog').getByText('ear.glb').waitFor();
  await page.getByRole('checkbox', { name: /Include animation/ }).click();
  await button(page, 'Import').click();
  await page.getByRole('dialog').getByText('tail.glb').waitFor();
  await button(page, 'Cancel').click();

  await page.getByRole('button', { name: /^ear.glb model/ }).click();
  await button(page, 'Hat/Helmet').click();
  await page.getByText('are not in the filter yet').waitFor();
  await button(page, 'Save to Manifest').click();
  await noticed(page, 'Transform applied to the manifest');
  // Saved with the filter, though nobody applies it.
  await page.getByRole('textbox', { name: 'Position (cm) X' }).fill('2');

  await button(page, 'Background').click();
  await page.getByRole('checkbox', { name: 'Enable' }).last().click();
  await page.getByRole('button', { name: 'Mode Blur' }).click();
  await page.getByRole('option', { name: 'Replace (Image)' }).click();
  await page.getByRole('button', { name: /^Background Image/ }).click();
  await page.getByRole('option', { name: 'sky.png' }).click();

  // What is typed stays, wherever its panel goes.
  await button(page, 'Custom Shader Pass').click();
  const shader = page.getByRole('textbox', { name: 'Fragment shader' });
  await shader.fill('half a sha');
  await button(page, '⇥ Properties').click();
  expect(await shader.count()).toBe(0);
  await page.getByTitle('Show Properties').click();
  expect(await shader.inputValue()).toBe('half a sha');
  await page.getByRole('radio', { name: /Classic/ }).click();
  expect(await shader.inputValue()).toBe('half a sha');
  await page.getByRole('radio', { name: /Dock/ }).click();

  studio.answer('showSaveDialog', { canceled: false, filePath });
  await page.keyboard.press('Control+s');
  await noticed(page, 'Project saved');
  const saved = await manifestIn(filePath);
  expect(saved).toMatchObject({
    name: 'Ears',
    assets: { ear: { position: [2, 10, 0] } },
    metadata: { backgroundSegmentation: { mode: 'replace', backgroundImage: 'assets/sky.png' } },
  });
  await studio.close();

  studio = await desk.launch(options);
  ({ page } = studio);
  await page.getByRole('button', { name: /^Ears/ }).click();
  await page.getByRole('button', { name: /^ear.glb model/ }).click();
  await page.getByRole('textbox', { name: 'Position (cm) Y' }).waitFor();
  expect(await page.getByTitle('Unsaved changes').count()).toBe(0);
  await page.keyboard.press('Control+s');
  await noticed(page, 'Project saved');
  expect(await manifestIn(filePath)).toEqual(saved);

  studio.answer('showSaveDialog', { canceled: false, filePath: packagePath });
  await button(page, 'Export').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Export' }).click();
  await noticed(page, 'MB written to');
  expect(existsSync(packagePath)).toBe(true);
});
