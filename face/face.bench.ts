/*
 * Measures two costs in a sample page in the browser, each against a barer counterpart: a slider
 * step and a redraw of the face.
 */
import type { Page } from 'playwright-core';
import { measure } from '../scripts/benchHarness';
import { openSamplePage, scriptTime } from '../scripts/samplePage';
import type { FaceSample } from './sample/entry';

const steps = 60;

const sample = await openSamplePage('face/sample/index.html');
const page = await sample.browser.newPage();
await page.goto(sample.address);

/** What one step of the slider costs. */
async function stepTime(slider: string): Promise<number> {
  // Starts each run from the low end, so that the arrow presses have room to move the slider.
  await page.getByRole('slider', { name: slider, exact: true }).press('Home');
  const total = await scriptTime(page, async () => {
    for (let step = 0; step < steps; step += 1) await page.keyboard.press('ArrowRight');
  });
  return total / steps;
}

/**
 * The name travels as an argument because the function runs inside the page, where variables from
 * here don't exist.
 */
const ask = (target: Page, name: keyof FaceSample) =>
  target.evaluate((call) => (window as unknown as { sample: FaceSample }).sample[call](), name);

await measure('Beauty: a step of a slider, against one that sets nothing', {
  ours: () => stepTime('Smoothing'),
  bare: () => stepTime('Nothing'),
  limit: 2,
});
await measure('Reshape: redrawing the face during a stroke, against its triangles alone', {
  ours: () => ask(page, 'redraw'),
  bare: () => ask(page, 'drawTriangles'),
  limit: 1.5,
});
// Comes last, since both measurements use the page.
await sample.close();
