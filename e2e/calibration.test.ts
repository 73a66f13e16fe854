import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { PerspectiveCamera, Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import { footReferenceCentre } from '../calibration/meshes/footMeshes';
import { riggedPlate } from '../scene/viewport/testing/sampleModels';
import { launchStudio, type Studio } from './launch';

let studio: Studio | undefined;
afterEach(() => studio?.close());

async function choose(page: Page, button: string, name: string, content: Uint8Array | string) {
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: button }).click();
  await (await chooser).setFiles({ name, mimeType: '', buffer: Buffer.from(content) });
}

async function exported(page: Page): Promise<{ readonly name: string; readonly text: string }> {
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Export calibration JSON' }).click();
  const file = await download;
  return { name: file.suggestedFilename(), text: readFileSync(await file.path(), 'utf8') };
}

/** Where the foot's origin shows: there the handles of a freshly loaded shoe stand. */
async function originOnScreen(page: Page) {
  const { x, y, width, height } = (await page.locator('canvas').boundingBox())!;
  const camera = new PerspectiveCamera(45, width / height);
  camera.position.set(0.28, 0.22, 0.28);
  camera.lookAt(new Vector3(...footReferenceCentre()));
  camera.updateMatrixWorld();
  const at = new Vector3().project(camera);
  return { x: x + ((at.x + 1) / 2) * width, y: y + ((1 - at.y) / 2) * height };
}

test('a shoe that was fitted by hand sits in the same place after its calibration is loaded', async () => {
  studio = await launchStudio({ env: { KELVRA_PAGE: 'view=shoe-align' } });
  const { page } = studio;
  const status = page.getByRole('status');
  await choose(page, 'Load shoe GLB…', 'Runner.glb', riggedPlate());
  await expect.poll(() => status.textContent()).toContain('Loaded Runner.glb.');

  const numbers = page.getByText(/^pos/);
  const atFirst = await numbers.textContent();
  const origin = await originOnScreen(page);
  await page.mouse.move(origin.x, origin.y);
  await page.mouse.down();
  await page.mouse.move(origin.x + 90, origin.y - 60, { steps: 4 });
  await expect.poll(() => numbers.textContent()).not.toBe(atFirst);
  await page.mouse.up();

  const fitted = await exported(page);
  expect(fitted.name).toBe('Runner.calibration.json');
  const { matrix, trs } = JSON.parse(fitted.text);
  expect(matrix[0]).toBeCloseTo(0.2463 / 4, 5);
  expect(Math.hypot(...trs.translationMetres)).toBeGreaterThan(0.01);

  const view = page.locator('canvas').first();
  const drawn = await view.screenshot();
  await page.getByRole('button', { name: 'Reset transform' }).click();
  await expect.poll(async () => drawn.equals(await view.screenshot())).toBe(false);
  expect(await numbers.textContent()).toContain('[0.000, 0.000, 0.000]');
  await choose(page, 'Load calibration JSON…', fitted.name, fitted.text);
  await expect.poll(() => status.textContent()).toBe(`Applied calibration from ${fitted.name}.`);
  expect(await exported(page)).toEqual(fitted);

  for (const [button, content, message] of [
    ['Load shoe GLB…', 'no model at all', /^Failed to parse GLB: \w*Error: /],
    ['Load calibration JSON…', '{"matrix":[1]}', /^Invalid calibration JSON/],
    ['Load calibration JSON…', '{', /^Could not read calibration: SyntaxError: /],
  ] as const) {
    await choose(page, button, 'wrong', content);
    await expect.poll(() => status.textContent()).toMatch(message);
  }
  expect(await exported(page)).toEqual(fitted);
});
