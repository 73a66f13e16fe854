import { chromium } from 'playwright-core';
import { measure } from '../scripts/benchHarness';
import { findProgram } from '../scripts/systemPrograms.mjs';
import { launchStudio } from './launch';

/** From the start of the process to a page that has drawn something and answers. */
async function timeStart(): Promise<number> {
  const start = performance.now();
  const studio = await launchStudio();
  await studio.page.locator('#root > *').first().waitFor();
  const end = performance.now();
  await studio.close();
  return end - start;
}

/** The same browser with nothing to show. */
async function timeBlankPage(): Promise<number> {
  const start = performance.now();
  const browser = await chromium.launch({ executablePath: findProgram('chromium') });
  const page = await browser.newPage();
  await page.setContent('<p>blank');
  await page.locator('p').waitFor();
  const end = performance.now();
  await browser.close();
  return end - start;
}

await measure('Start-up: window usable, against a blank page in the same browser', {
  ours: timeStart,
  bare: timeBlankPage,
  runs: 3,
  limit: 2,
});
