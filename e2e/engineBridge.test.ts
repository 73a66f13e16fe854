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

test('switched off, the engine is absent', async () => {
  await desk.launch({ env: { KELVRA_STANDIN_ENGINE: '0' } });
  const { platform, arch } = process;
  expect(await askEngine()).toEqual({
    available: false,
    reason: `no native engine for ${platform}/${arch}`,
  });
});
