/*
 * Measures how long streamed words take to show in a conversation of 200 entries and in an empty
 * one; the long one may take at most 1.5 times as long.
 */
import { measure } from '../../scripts/benchHarness';
import { openSamplePage } from '../../scripts/samplePage';

const words = 200;
const sample = await openSamplePage('ai/chat/sample/index.html');

async function openConversation(entries: number) {
  const context = await sample.browser.newContext();
  const page = await context.newPage();
  await page.goto(`${sample.address}?entries=${entries}`);
  const speak = async () => {
    await page.getByRole('textbox').fill('Go on');
    await page.getByRole('button', { name: 'Make it' }).click();
    // The words may only start once the run is under way.
    await page.getByText('Thinking…').waitFor();
    const time = await page.evaluate(
      (count) => (window as unknown as { speak(words: number): Promise<number> }).speak(count),
      words,
    );
    // Ends the run, so that the next round finds the send button again.
    await page.getByRole('button', { name: 'Stop' }).click();
    return time;
  };
  return speak;
}

await measure('Streamed words: in a conversation of 200 entries, against a new one', {
  ours: await openConversation(200),
  bare: await openConversation(0),
  limit: 1.5,
});

await sample.close();
