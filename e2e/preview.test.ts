import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type ConsoleService, startConsoleService } from '../platform/console/startConsoleService';
import { launchStudio, type Studio, waitUntil } from './launch';
import { look } from './previewPicture';
import { signUp } from './signUp';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-preview-'));
const fakeCamera = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
let service: ConsoleService;
let studio: Studio | undefined;

beforeAll(async () => {
  service = await startConsoleService({ dataFolder: join(folder, 'console') });
});
afterEach(() => studio?.close());
afterAll(async () => {
  await service.stop();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

async function openFilter(email: string, env: Readonly<Record<string, string>> = {}) {
  studio = await launchStudio({
    env: { KELVRA_CONSOLE_API: service.address, ...env },
    switches: fakeCamera,
  });
  const { page } = studio;
  await signUp(page, email);
  await button(page, 'New filter').click();
  await page.getByLabel('Call it').fill('hat');
  await button(page, 'Create filter').click();
  await page.getByRole('radio', { name: 'Preview' }).click();
  return { studio, page };
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function play(page: Page, source: string) {
  await page.getByRole('button', { name: /^Preview source/ }).click();
  await page.getByRole('option', { name: source }).click();
  await button(page, 'Start preview').click();
  await page.getByText('Engine running').waitFor();
}

/** Waits for a picture, and for another one after it. */
async function seesMotion(page: Page) {
  const first = await waitUntil('a picture', async () => (await look(page)) || null);
  await waitUntil('a moving picture', async () => {
    const next = await look(page);
    return next && next !== first ? next : null;
  });
}

test('the preview runs on every kind of source, and moves on after an export', async () => {
  const { studio, page } = await openFilter('ann@example.com');
  await play(page, 'Picture Model Default');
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
  await dialog.getByRole('radio', { name: 'High · 1080p' }).click();
  await dialog.getByRole('radio', { name: '4 sec' }).click();
  studio.answer('showOpenDialog', { canceled: false, filePaths: [folder] });
  await button(page, 'Choose location').click();
  await dialog.getByRole('button', { name: /^Export f/ }).click();
  await dialog.waitFor({ state: 'detached', timeout: 240_000 });

  const output = join(folder, 'hat');
  const video = readdirSync(output).find((name) => name.endsWith('.mp4')) ?? '';
  const size = execFileSync(
    'ffprobe',
    ['-v', 'error', '-show_entries', 'stream=width,height', '-of', 'csv=p=0', join(output, video)],
    { encoding: 'utf8' },
  );
  expect(size.trim()).toBe('1080,1920');
  await seesMotion(page);
}, 400_000);

test('a machine without the engine says so', async () => {
  const { page } = await openFilter('ben@example.com', { KELVRA_STANDIN_ENGINE: '0' });
  await page.getByRole('heading', { name: 'Engine preview unavailable' }).waitFor();
  await button(page, 'Start preview').click();
  await page.getByRole('heading', { name: 'Engine preview unavailable' }).waitFor();
  expect(await page.getByText('Engine running').count()).toBe(0);
});
