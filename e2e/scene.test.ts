import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type ConsoleService, startConsoleService } from '../platform/console/startConsoleService';
import { riggedPlate } from '../scene/viewport/testing/sampleModels';
import { launchStudio, type Studio, waitUntil } from './launch';
import { signUp } from './signUp';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-e2e-scene-'));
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

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function dropFile(page: Page, name: string, bytes: Uint8Array): Promise<void> {
  const dataTransfer = await page.evaluateHandle(
    ([fileName, data]) => {
      const transfer = new DataTransfer();
      transfer.items.add(new File([Uint8Array.from(data)], fileName));
      return transfer;
    },
    [name, [...bytes]] as const,
  );
  for (const type of ['dragenter', 'dragover', 'drop']) {
    await page.locator('main').dispatchEvent(type, { dataTransfer });
  }
}

/** Where the model's red shows in the 3D view, from the middle of the view. */
async function seesModel(page: Page, isWanted: (x: number, width: number) => boolean) {
  return waitUntil('the model in its place', async () => {
    const canvas = page.locator('main canvas').first();
    const seen = await canvas.evaluate((element) => {
      const { width, height } = element as HTMLCanvasElement;
      const copy = new OffscreenCanvas(width, height).getContext('2d')!;
      copy.drawImage(element as HTMLCanvasElement, 0, 0);
      const { data } = copy.getImageData(0, 0, width, height);
      let [left, right] = [width, -1];
      for (let i = 0; i < data.length; i += 4) {
        if (data[i]! < 200 || data[i + 1]! > 70 || data[i + 2]! > 70) continue;
        left = Math.min(left, (i / 4) % width);
        right = Math.max(right, (i / 4) % width);
      }
      return right < 0 ? null : { x: (left + right - width) / 2, width: right - left };
    });
    return seen && isWanted(seen.x, seen.width) ? seen : null;
  });
}

test('a model is placed by its handles, and stands there again after reopening', async () => {
  const filePath = join(folder, 'Ear.kelvraproj');
  studio = await launchStudio({ env: { KELVRA_CONSOLE_API: service.address } });
  const { page } = studio;
  await signUp(page);
  await button(page, 'New filter').click();
  await page.getByLabel('Call it').fill('ear');
  await button(page, 'Create filter').click();
  await page.getByRole('radio', { name: '3D' }).click();
  await dropFile(page, 'Ear.glb', riggedPlate());
  const before = await seesModel(page, () => true);

  await page.getByText('Ear', { exact: true }).last().click();
  await page.getByRole('button', { name: /^Move/ }).click();
  const frame = await page.getByText('Ear · Ear').locator('..').boundingBox();
  const foot = { x: frame!.x + frame!.width / 2, y: frame!.y + frame!.height };
  await page.mouse.move(foot.x + 50, foot.y);
  await page.mouse.down();
  await page.mouse.move(foot.x + 150, foot.y, { steps: 5 });
  await page.mouse.up();
  // Its handles are red, too.
  await page.getByRole('button', { name: /^Select/ }).click();
  const isMoved = (x: number, width: number) => x > before.x + 50 && width < before.width + 5;
  const moved = await seesModel(page, isMoved);

  await button(page, 'Undo').click();
  await seesModel(page, (x) => Math.abs(x - before.x) < 3);
  await button(page, 'Redo').click();
  await seesModel(page, isMoved);

  studio.answer('showSaveDialog', { canceled: false, filePath });
  await button(page, 'Save').click();
  await page.getByText('Project saved').waitFor();
  await page.getByRole('button', { name: /Back/ }).first().click();
  await page
    .getByRole('option', { name: /Ear/ })
    .or(page.getByRole('row', { name: /Ear/ }))
    .first()
    .click();
  await page.getByRole('radio', { name: '3D' }).click();
  const reopened = await seesModel(page, isMoved);
  expect(Math.abs(reopened.x - moved.x)).toBeLessThan(3);
  expect(Math.abs(reopened.width - moved.width)).toBeLessThan(3);
});
