import { createReadStream, existsSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import type { BackgroundSegmentationConfig } from '../../document/manifest/backdrop';
import type { useProjectStore } from '../../document/store/projectStore';
import { measure } from '../../scripts/benchHarness';
import { findProgram } from '../../scripts/systemPrograms.mjs';
import type { useShellUi } from '../store/shellUi';

interface SampleStores {
  readonly useProjectStore: typeof useProjectStore;
  readonly useShellUi: typeof useShellUi;
}

/** Steps of one drag, each with a frame to itself. */
const steps = 60;
const layers = 200;

const samplePage = 'shell/editor/sample/index.html';
const outDir = join(process.cwd(), 'dist-host/bench/editor');
await build({
  logLevel: 'warn',
  build: { outDir, emptyOutDir: true, target: 'esnext', rolldownOptions: { input: samplePage } },
});

const contentTypes: Readonly<Record<string, string>> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};
const server = createServer((request, response) => {
  const path = join(outDir, new URL(request.url ?? '/', 'http://localhost').pathname);
  if (!existsSync(path)) return response.writeHead(404).end();
  response.setHeader('content-type', contentTypes[extname(path)] ?? 'application/octet-stream');
  createReadStream(path).pipe(response);
});
await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
const { port } = server.address() as AddressInfo;

const browser = await chromium.launch({ executablePath: findProgram('chromium') });
const viewport = { width: 1600, height: 1000 };

/** Milliseconds of script that a step costs. Painting is left out: it varies with the machine. */
async function timeDrag(page: Page, x: number, y: number): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const scriptSeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN;
  };
  await page.mouse.move(x, y);
  await page.mouse.down();
  const before = await scriptSeconds();
  for (let step = 1; step <= steps; step += 1) {
    await page.mouse.move(x - step, y);
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  const after = await scriptSeconds();
  await page.mouse.move(x, y);
  await page.mouse.up();
  await session.detach();
  return ((after - before) * 1000) / steps;
}

async function timeDragOf(page: Page, selector: string): Promise<number> {
  const box = await page.locator(selector).boundingBox();
  if (!box) throw new Error(`The page shows no ${selector}.`);
  return timeDrag(page, box.x + box.width / 2, box.y + box.height / 2);
}

const bare = await browser.newPage({ viewport });
await bare.setContent('<i style="position:absolute;width:99px;height:99px;background:red"></i>');
await bare.evaluate(() => {
  const box = document.querySelector('i');
  addEventListener('pointermove', ({ clientX }) => box?.style.setProperty('left', `${clientX}px`));
});

const canvas = 'section[aria-label="Media layout canvas"]';
const editor = await browser.newPage({ viewport });
await editor.goto(`http://127.0.0.1:${port}/${samplePage}?layers=${layers}`);
await editor.getByRole('radio', { name: 'Layout' }).click();
await editor.locator(`${canvas} > button`).first().waitFor();

// The layer panels are open all the while; the Inspector shows a backdrop, whose shader a drag rewrites.
const backdrop = { mode: 'blur', enabled: true };
await editor.evaluate((config) => {
  const { useProjectStore, useShellUi } = window as unknown as SampleStores;
  useProjectStore.getState().setBackgroundSegmentationConfig(config);
  const id = 'meta:backgroundSegmentation';
  useShellUi.getState().select({ id, name: '', anchor: 'none', technicalName: '' });
}, backdrop as BackgroundSegmentationConfig);
await editor.getByRole('slider', { name: 'Edge softness' }).waitFor();

const dragged = {
  'slider of the Inspector': '[role="slider"][aria-valuemax="0.49"]',
  // The last one lies on top.
  [`layer on a canvas of ${layers}`]: `${canvas} > button:last-of-type`,
  'splitter of the right panel': '[data-region="panel"]',
};
const measureDrag = (name: string, selector: string) =>
  measure(`Drag step: ${name}, against moving one box`, {
    ours: () => timeDragOf(editor, selector),
    bare: () => timeDrag(bare, 300, 300),
    limit: 20,
  });
for (const [name, selector] of Object.entries(dragged)) await measureDrag(name, selector);

await editor.getByRole('tab', { name: 'Files' }).click();
await editor.getByRole('option', { name: 'banner.png' }).waitFor();
await measureDrag('layer while the files show', `${canvas} > button:last-of-type`);

await browser.close();
server.close();
rmSync(outDir, { recursive: true, force: true });
