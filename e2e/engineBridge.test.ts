import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, expect, test } from 'vitest';
import { launchStudio, type Studio } from './launch';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-log-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

let studio: Studio | undefined;
afterEach(() => studio?.close());

const askEngine = () => studio?.page.evaluate(() => window.kelvraNative?.available());

test('the preview engine names itself and keeps a benchmark log', async () => {
  const path = join(folder, 'new', 'engine.jsonl');
  studio = await launchStudio({ env: { KELVRA_BENCH_LOG: path } });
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
  studio = await launchStudio({ env: { KELVRA_STANDIN_ENGINE: '0' } });
  const { platform, arch } = process;
  expect(await askEngine()).toEqual({
    available: false,
    reason: `no native engine for ${platform}/${arch}`,
  });
});
