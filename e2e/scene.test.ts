/*
 * Drops a red model into the 3D view, drags it sideways and checks that undo, redo and reopening
 * the project put it where they should. Positions are measured from the rendered picture:
 * seesModel scans the canvas for red pixels and polls until the caller's condition on place and
 * width holds. The measurement taken before the drag is the yardstick for those that follow.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { riggedPlate } from '../scene/viewport/testing/sampleModels';
import { setUpDesk } from './desk';
import { waitUntil } from './launch';
import { button, createFilter, dropFiles, saveAs, signUp } from './steps';

const desk = setUpDesk();

/** Where the model's red shows in the 3D view, from the middle of the view. */
async function seesModel(page: Page, isWanted: (x: number, width: number) => boolean) {
  return waitUntil('the model in its place', async () => {
    const canvas = page.locator('main canvas').first();
    const seen = await canvas.evaluate((element) => {
      const { width, height } = element as HTMLCanvasElement;
      // The view's pixels are copied to a 2D canvas, where they can be read back.
      const copy = new OffscreenCanvas(width, height).getContext('2d')!;
      copy.drawImage(element as HTMLCanvasElement, 0, 0);
      const { data } = copy.getImageData(0, 0, width, height);
      // Starting values that any red pixel will beat. If none is found, right stays at -1 and the
      // result is null, so the wait goes on.
      let [left, right] = [width, -1];
      for (let i = 0; i < data.length; i += 4) {
        if (data[i]! < 200 || data[i + 1]! > 70 || data[i + 2]! > 70) continue;
        // Four bytes make a pixel, so i / 4 is its number and the remainder is its column: with
        // width 800, i = 6480 is pixel 1620 in column 20.
        left = Math.min(left, (i / 4) % width);
        right = Math.max(right, (i / 4) % width);
      }
      // x is the distance of the model's middle from the middle of the view. With width 800, red
      // from 400 to 600 gives x = 100 and a width of 200.
      return right < 0 ? null : { x: (left + right - width) / 2, width: right - left };
    });
    return seen && isWanted(seen.x, seen.width) ? seen : null;
  });
}

test('a model is placed by its handles, and stands there again after reopening', async () => {
  const filePath = join(desk.folder, 'Ear.kelvraproj');
  const studio = await desk.launch();
  const { page } = studio;
  await signUp(page);
  await createFilter(page, 'ear');
  await page.getByRole('radio', { name: '3D' }).click();
  await dropFiles(page.locator('main'), { 'Ear.glb': riggedPlate() });
  const before = await seesModel(page, () => true);

  await page.getByText('Ear', { exact: true }).last().click();
  await page.getByRole('button', { name: /^Move/ }).click();
  const frame = await page.getByText('Ear · Ear').locator('..').boundingBox();
  // The bottom centre of the frame around the label is the reference point for the drag, which
  // begins 50 pixels to its right and goes on for another 100.
  const foot = { x: frame!.x + frame!.width / 2, y: frame!.y + frame!.height };
  await page.mouse.move(foot.x + 50, foot.y);
  await page.mouse.down();
  await page.mouse.move(foot.x + 150, foot.y, { steps: 5 });
  await page.mouse.up();
  // Its handles are red, too.
  await page.getByRole('button', { name: /^Select/ }).click();
  // The place must have changed by over half the drag, and the red may be at most a little wider
  // than before. A handle still showing would stretch the red span and fail the second condition.
  const isMoved = (x: number, width: number) => x > before.x + 50 && width < before.width + 5;
  const moved = await seesModel(page, isMoved);

  await button(page, 'Undo').click();
  await seesModel(page, (x) => Math.abs(x - before.x) < 3);
  await button(page, 'Redo').click();
  await seesModel(page, isMoved);
  // The frame doesn't stay on the model under another layer's name.
  const selectionFrame = await page.getByText('Ear · Ear').elementHandle();
  await page.getByText('The picture underneath').click();
  // The handle refers to the very element found earlier, so the wait is met when that element is
  // hidden or removed, whatever else carries the same text.
  await selectionFrame!.waitForElementState('hidden');

  await saveAs(studio, filePath);
  await page.getByRole('button', { name: /Back/ }).first().click();
  await page
    .getByRole('option', { name: /Ear/ })
    .or(page.getByRole('row', { name: /Ear/ }))
    .first()
    .click();
  await page.getByRole('radio', { name: '3D' }).click();
  const reopened = await seesModel(page, isMoved);
  // A few pixels of tolerance allow for small rendering differences between the two measurements.
  expect(Math.abs(reopened.x - moved.x)).toBeLessThan(3);
  expect(Math.abs(reopened.width - moved.width)).toBeLessThan(3);
});
