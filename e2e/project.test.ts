/*
 * Checks that edits survive a normal quit and an abrupt end, and that an export holds the right
 * files. The first test follows one project through three launches on the same user data,
 * comparing the project file with the recovery copy beside it. exportAs doubles as the edit, since
 * choosing a package type changes the project, and autosave moves the page's clock forward so that
 * the copy gets written without a real wait.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { readProjectFile } from '../document/projectFile/projectFile';
import { autosaveIntervalMs } from '../shell/session/autosave';
import { setUpDesk } from './desk';
import { type LaunchOptions, waitUntil } from './launch';
import { noticed } from './notices';
import { button, createFilter, saveAs, signUp } from './steps';

const desk = setUpDesk();
const projectPath = join(desk.folder, 'Party Hat.kelvraproj');
/**
 * The path lies in the user data folder of "ann", so the helpers that look at it mean something
 * only for programs launched under that name.
 */
const copy = join(desk.folder, 'ann', 'recovery.json');
/**
 * An empty file counts as no copy, the same as a missing one.
 */
const isCopyKept = () => existsSync(copy) && readFileSync(copy).length > 0;

const launch = (user: string, answers: LaunchOptions['answers'] = {}) =>
  desk.launch({ userData: join(desk.folder, user), answers });

const title = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

/** Chooses the package type, which also changes the project, and exports into a folder of its own. */
async function exportAs(type: string, leftOut: readonly string[]): Promise<string> {
  // The page comes from desk.studio rather than from an argument, so the program to export from
  // must be the desk's current one.
  const { page } = desk.studio;
  // A fresh parent folder means the first entry found in it afterwards is this export.
  const parent = mkdtempSync(join(desk.folder, 'export-'));
  await button(page, 'Export').click();
  const dialog = page.getByRole('dialog', { name: 'Export' });
  await dialog.getByLabel('Kelvra package type').click();
  await page.getByRole('option', { name: type, exact: true }).click();
  await dialog.getByRole('radio', { name: '720p' }).click();
  // A click toggles a checkbox, so the outputs in leftOut have to be ticked when the dialog opens.
  for (const output of leftOut) await dialog.getByRole('checkbox', { name: output }).click();
  desk.studio.answer('showOpenDialog', { canceled: false, filePaths: [parent] });
  await button(page, 'Choose location').click();
  await dialog.getByRole('button', { name: /^Export f/ }).click();
  await dialog.waitFor({ state: 'detached' });
  return join(parent, readdirSync(parent)[0] ?? '');
}

/** Lets the time of an autosave pass; the page's clock must have been in hand before the file was opened. */
async function autosave({ clock }: Page): Promise<void> {
  await clock.fastForward(autosaveIntervalMs);
  await waitUntil('the recovery copy', async () => isCopyKept() || null);
}

/** Recording takes its time; the tests of the preview do it once. */
const recordings = ['H.264 video', 'animated WebP', 'animated GIF'];
/**
 * Leaving out the poster as well keeps the exports in the first test short; the second leaves out
 * only the recordings, because it reads the poster.
 */
const previews = [...recordings, 'poster frame'];

test('work is kept through a close, a reopening and a crash', async () => {
  const studio = await launch('ann');
  const { page } = studio;
  await signUp(page);
  await createFilter(page, 'hat');
  // Installed before the project is saved under its path, so that the autosave timer runs on the
  // clock which autosave later pushes forward.
  await page.clock.install();
  await saveAs(studio, projectPath);

  await exportAs('Filter', previews);
  await page.getByText('Unsaved').waitFor();
  await autosave(page);
  studio.answer('showMessageBox', { response: 0 });
  studio.requestQuit();
  expect(await studio.ended).toBe(0);
  expect(isCopyKept()).toBe(false);
  const { manifest } = await readProjectFile(readFileSync(projectPath));
  // The filter was created as "hat"; the name "Party Hat" comes from the file it was saved to.
  expect([manifest.type, manifest.displayName]).toEqual(['filter', 'Party Hat']);

  const { page: second } = await launch('ann');
  await second.clock.install();
  await second.getByText('Party Hat').first().click();
  await title(second, 'Party Hat').waitFor();
  await exportAs('Effect', previews);
  await autosave(second);
  // At this point the project file still says "filter" while the recovery copy holds the change to
  // "effect". No quit is requested, so nothing saves the project first.
  await desk.studio.close();

  // The reply is passed at launch, because the question may come up before the test could call
  // answer.
  const { page: third } = await launch('ann', { confirm: true });
  await title(third, 'Party Hat').waitFor();
  await third.getByText('Unsaved').waitFor();
  await button(third, 'Save').click();
  await noticed(third, 'Project saved');
  // "effect" can only have come through the recovery copy, as the file was last saved as a filter.
  expect((await readProjectFile(readFileSync(projectPath))).manifest.type).toBe('effect');
  await waitUntil('the end of the copy', async () => !isCopyKept() || null);
});

test('a template is exported as a package with a poster', async () => {
  const { page } = await launch('eve');
  await signUp(page, 'eve@example.com');
  await page.getByText('Cat Ears').first().click();
  await title(page, 'Cat Ears').waitFor();
  const exported = await exportAs('Effect', recordings);
  const read = (ending: string) => {
    const name = readdirSync(exported).find((file) => file.endsWith(ending));
    return readFileSync(join(exported, name ?? ''));
  };
  expect(read('.kelvra').subarray(0, 5).toString('latin1')).toBe('KELV\x01');
  expect(JSON.parse(read('_manifest.json').toString())).toMatchObject({ displayName: 'Cat Ears' });
  expect(read('_preview.png').subarray(1, 4).toString()).toBe('PNG');
});
