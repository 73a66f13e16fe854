import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { buildKelvraPackage } from '../document/package/buildPackage';
import { readProjectFile } from '../document/projectFile/projectFile';
import { validateExport } from '../document/rules/validateExport';
import { resolveFfmpegPath } from '../host/video/resolveFfmpegPath';
import { type ConsoleService, startConsoleService } from '../platform/console/startConsoleService';
import { launchStudio, type Studio } from './launch';
import { signUp } from './signUp';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-import-'));
const clip = join(folder, 'dance.mp4');
let service: ConsoleService;
let studio: Studio;

beforeAll(async () => {
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=90x160:rate=30:duration=6'];
  execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, clip]);
  service = await startConsoleService({ dataFolder: join(folder, 'console') });
  studio = await launchStudio({ env: { KELVRA_CONSOLE_API: service.address } });
});
afterAll(async () => {
  await studio.close();
  await service.stop();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

async function drop(page: Page, paths: readonly string[]): Promise<void> {
  const files = paths.map((path) => [basename(path), readFileSync(path, 'base64')] as const);
  await page.evaluate((dropped) => {
    const dataTransfer = new DataTransfer();
    for (const [name, text] of dropped) {
      const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
      dataTransfer.items.add(new File([bytes], name));
    }
    const options = { dataTransfer, bubbles: true, cancelable: true };
    document.body.dispatchEvent(new DragEvent('drop', options));
  }, files);
}

test('dropped files are converted, saved and fit for export', async () => {
  const { page } = studio;
  await signUp(page);
  await page.getByRole('button', { name: 'New filter', exact: true }).click();
  await page.getByLabel('Call it').fill('hat');
  await page.getByRole('button', { name: 'Create filter' }).click();
  await page.getByRole('heading', { name: 'Hat', exact: true }).waitFor();

  const model = 'host/fbx/fixtures/glasses.fbx';
  const font = 'import/templates/fonts/Roboto.ttf';
  const lut = 'shell/app/starter_grade.cube';
  const rig = 'scripts/fixtures/spring_bones/assets/bone_chain.glb';
  const sound = 'scripts/fixtures/multitrack_audio/assets/hit.wav';
  await drop(page, [clip, model, font, lut, rig, sound]);
  await page.getByText('Added 6 files').waitFor();

  const projectPath = join(folder, 'Hat.kelvraproj');
  studio.answer('showSaveDialog', { canceled: false, filePath: projectPath });
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await page.getByText('Project saved').waitFor();
  const { manifest, assets } = await readProjectFile(readFileSync(projectPath));
  expect(assets[0]).toMatchObject({ name: 'dance (120 frames)', fps: 20 });
  expect(assets[1]).toMatchObject({ name: 'glasses.glb', metadata: { convertedFrom: 'fbx' } });
  const contents = buildKelvraPackage(manifest, assets);
  expect(validateExport(contents.manifest, contents.assets.keys()).issues).toEqual([]);
});
