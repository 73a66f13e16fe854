/*
 * Times the shader workspace in a real browser page: its check against compiling the same text,
 * and a key press against the bare code editor. Both pages come from one sample server and stay
 * open for all runs.
 */
import type { Page } from 'playwright-core';
import { measure } from '../../scripts/benchHarness';
import { openSamplePage, scriptTime } from '../../scripts/samplePage';
import type { ShaderTimes } from './sample/entry';

const keys = 60;
const sample = await openSamplePage('shader/workspace/sample/index.html');

async function open(query = ''): Promise<Page> {
  const page = await sample.browser.newPage();
  await page.goto(sample.address + query);
  await page.getByRole('textbox').click();
  // The caret goes to the end, so the typed slashes land after the existing text.
  await page.keyboard.press('Control+End');
  return page;
}

/** Each key has a frame to itself. */
const timeKey = async (page: Page) => {
  const total = await scriptTime(page, async () => {
    for (let key = 0; key < keys; key += 1) {
      await page.keyboard.type('/');
      await page.evaluate(() => new Promise(requestAnimationFrame));
    }
  });
  // Gives the mean script time of one key.
  return total / keys;
};

const workspace = await open();
const bare = await open('?bare');

const timeOf = (what: keyof ShaderTimes) =>
  workspace.evaluate((name) => {
    // This function runs inside the page, where outer variables don't exist, so the name is passed
    // as an argument.
    const { shaderTimes } = window as unknown as { shaderTimes: ShaderTimes };
    return shaderTimes[name]();
  }, what);
await measure('Shader check, against compiling the same text', {
  ours: () => timeOf('check'),
  bare: () => timeOf('compile'),
  runs: 41,
  limit: 1.5,
});
await measure('Key press in the shader workspace, against the bare code editor', {
  ours: () => timeKey(workspace),
  bare: () => timeKey(bare),
  limit: 2,
});

await sample.close();
