import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { setUpDesk } from './desk';

const desk = setUpDesk();
const askEngine = () => desk.studio.page.evaluate(() => window.kelvraNative?.available());

test('the preview engine names itself and keeps a benchmark log', async () => {
  const path = join(desk.folder, 'new', 'engine.jsonl');
  const studio = await desk.launch({ env: { KELVRA_BENCH_LOG: path } });
  expect(await askEngine()).toEqual({ available: true });
  const started = await studio.page.evaluate(async () => {
    await window.kelvraNative?.benchmarkEvent('from.page', { value: 1 });
    return window.kelvraNative?.init();
  });
  expect(started).toMatchObject({ ok: true, glRenderer: 'Preview engine' });
  await expect
    .poll(() => readFileSync(path, 'utf8'))
    .toMatch(/"event":"session\.start"[\s\S]*"event":"from\.page","value":1}\n$/);
});

test('the trackers take pictures before they are ready', async () => {
  const { page } = await desk.launch();
  const replies = await page.evaluate(() => {
    const side = 64;
    const track = (name: string) =>
      new Promise<string[]>((resolve) => {
        const worker = new Worker('/dist-engine/tracking.js', { name });
        const kinds: string[] = [];
        worker.onmessage = ({ data }) => {
          kinds.push(data.reason ?? data.kind);
          if (data.kind === 'failed' || kinds.length === 4) resolve(kinds);
        };
        for (let sent = 0; sent < 3; sent += 1) {
          const pixels = new Uint8ClampedArray(side * side * 4);
          worker.postMessage({ pixels, width: side, height: side });
        }
      });
    return Promise.all(['face', 'person', 'hand'].map(track));
  });
  const all = ['ready', 'found', 'found', 'found'];
  expect(replies).toEqual([all, all, all]);
});

test('switched off, the engine is absent', async () => {
  await desk.launch({ env: { KELVRA_STANDIN_ENGINE: '0' } });
  const { platform, arch } = process;
  expect(await askEngine()).toEqual({
    available: false,
    reason: `no native engine for ${platform}/${arch}`,
  });
});
