/*
 * Runs the engine preview in the launched program with a picture, a camera and a video, through an
 * export, with a scripted game, and with the engine switched off. openFilter brings a new account
 * to an open filter in the preview, play picks a source and starts it, and seesMotion samples the
 * canvas until its pixels change. The export is then checked through the files it wrote.
 */
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { setUpDesk } from './desk';
import { waitUntil } from './launch';
import { noticed } from './notices';
import { look } from './previewPicture';
import { button, createFilter, signUp } from './steps';

const desk = setUpDesk();
/**
 * Chromium switches: the first supplies a generated camera picture, the second grants the camera
 * permission without a prompt, so no real device or click is needed.
 */
const fakeCamera = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/**
 * Each test passes its own email, as they sign up one after another. The env is handed on to the
 * launch, where it can change how the program starts.
 */
async function openFilter(email: string, env: Readonly<Record<string, string>> = {}) {
  const studio = await desk.launch({ env, switches: fakeCamera });
  const { page } = studio;
  await signUp(page, email);
  await createFilter(page, 'hat');
  await page.getByRole('radio', { name: 'Preview' }).click();
  return { studio, page };
}

async function play(page: Page, source: string) {
  await page.getByRole('button', { name: /^Preview source/ }).click();
  await page.getByRole('option', { name: source }).click();
  await button(page, 'Start preview').click();
  await page.getByText('Engine running').waitFor();
}

/** Waits for a picture, and for another one after it. */
async function seesMotion(page: Page) {
  // look gives an empty string while the canvas is black, and turning that into null keeps the
  // wait going.
  const first = await waitUntil('a picture', async () => (await look(page)) || null);
  await waitUntil('a moving picture', async () => {
    const next = await look(page);
    // A black frame doesn't count as movement: the second picture must be non-empty and differ
    // from the first.
    return next && next !== first ? next : null;
  });
}

test('the preview runs on every kind of source, and moves on after an export', async () => {
  const { studio, page } = await openFilter('ann@example.com');
  await play(page, 'Picture Model Default');
  // This source is a still picture, so being visible is enough; seesMotion would wait in vain.
  await waitUntil('the sample picture', async () => (await look(page)) || null);
  await play(page, 'Camera — automatic');
  await seesMotion(page);
  await play(page, 'Video Model Default');
  await seesMotion(page);

  await button(page, 'Export').click();
  const dialog = page.getByRole('dialog', { name: 'Export' });
  // An edit, so that the preview rebuilds on its way to the recording.
  await dialog.getByLabel('Kelvra package type').click();
  await page.getByRole('option', { name: 'Filter', exact: true }).click();
  await dialog.getByRole('radio', { name: '720p' }).click();
  await dialog.getByRole('radio', { name: '4 sec' }).click();
  // Encoding takes as long as all the rest.
  for (const output of ['animated WebP', 'animated GIF']) {
    await dialog.getByRole('checkbox', { name: output }).click();
  }
  // The reply to the folder dialog must be in place before the click that opens it.
  studio.answer('showOpenDialog', { canceled: false, filePaths: [desk.folder] });
  await button(page, 'Choose location').click();
  await dialog.getByRole('button', { name: /^Export f/ }).click();
  // The dialog going away marks the end of the export, and the output folder is read after that.
  await dialog.waitFor({ state: 'detached' });

  const output = join(desk.folder, 'hat');
  // Without a match the name is empty and join returns the folder itself, so reading it as a file
  // fails and the test with it.
  const fileWith = (ending: string) =>
    join(output, readdirSync(output).find((name) => name.endsWith(ending)) ?? '');
  // A PNG begins with the byte 0x89 followed by the letters PNG, so the range from 1 up to 4 picks
  // out just the letters.
  expect(readFileSync(fileWith('_preview.png')).toString('latin1', 1, 4)).toBe('PNG');
  // Needs ffprobe on the PATH. The csv form without section names prints width and height as
  // "720,1280" and a line end, which trim removes.
  const size = execFileSync(
    'ffprobe',
    ['-v', 'error', '-show_entries', 'stream=width,height', '-of', 'csv=p=0', fileWith('.mp4')],
    { encoding: 'utf8' },
  );
  expect(size.trim()).toBe('720,1280');
  await seesMotion(page);
});

test('a game is written from nothing, and played with the keyboard', async () => {
  const { page } = await openFilter('cat@example.com');
  await page.getByRole('tab', { name: 'Code' }).click();
  await button(page, 'New script').press('Enter');
  await page.getByRole('option', { name: /^main.lua/ }).press('Enter');
  await page.getByRole('textbox', { name: 'main.lua source' }).waitFor();
  await page.keyboard.press('Control+A');
  // insertText puts the whole script in at once, without a key press for each character. The
  // counter starts at 0 and rises before the event is emitted, so a single tap reports 1.
  await page.keyboard.insertText(`local hits = 0
function onTap() hits = hits + 1; kelvra.game.emit("hit", { hits = hits }) end
function onUpdate() kelvra.ui.setScore(hits) end`);
  await page.keyboard.press('Control+S');
  await button(page, 'Close').press('Enter');
  await button(page, 'Create the 1 missing text layer').press('Enter');
  await noticed(page, 'Added 1 text layer');
  await play(page, 'Picture Model Default');
  await button(page, 'Tap the game').press('Enter');
  await page.getByText('hit {"hits":1}').waitFor();
});

test('a machine without the engine says so', async () => {
  const { page } = await openFilter('ben@example.com', { KELVRA_STANDIN_ENGINE: '0' });
  await page.getByRole('heading', { name: 'Engine preview unavailable' }).waitFor();
  await button(page, 'Start preview').click();
  await page.getByRole('heading', { name: 'Engine preview unavailable' }).waitFor();
  expect(await page.getByText('Engine running').count()).toBe(0);
});
