/*
 * Builds a page with Vite, serves it on a local port and launches a browser, then measures the
 * script time of work done on a page. The caller opens the address in that browser and passes the
 * page to the timing function. The build folder feeds the server until closing removes it.
 */
import { createReadStream, existsSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, extname, join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { build } from 'vite';
import { findProgram } from './systemPrograms.mjs';

const contentTypes: Readonly<Record<string, string>> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};

export interface SamplePage {
  readonly address: string;
  readonly browser: Browser;
  close(): Promise<void>;
}

/** Builds a page that shows one part of the program by itself, for a benchmark to open. */
export async function openSamplePage(path: string): Promise<SamplePage> {
  // Pages from the same source folder share this directory, and each build empties it, so they
  // can't be open side by side.
  const outDir = join(process.cwd(), 'dist-host/bench/pages', dirname(path));
  await build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, target: 'esnext', rolldownOptions: { input: path } },
  });
  const server = createServer((request, response) => {
    const file = join(outDir, new URL(request.url ?? '/', 'http://localhost').pathname);
    if (!existsSync(file)) return response.writeHead(404).end();
    response.setHeader('content-type', contentTypes[extname(file)] ?? 'application/octet-stream');
    createReadStream(file).pipe(response);
  });
  // Port 0 lets the system choose a free port, which can be read once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const browser = await chromium.launch({ executablePath: findProgram('chromium') });
  return {
    address: `http://127.0.0.1:${port}/${path}`,
    browser,
    async close() {
      // The browser goes first, since its open connections would keep the server from finishing.
      await browser.close();
      server.close();
      rmSync(outDir, { recursive: true, force: true });
    },
  };
}

/** Milliseconds of script that the work costs the page. Painting varies too much to count. */
export async function scriptTime(page: Page, work: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const scriptSeconds = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    // A missing metric makes the result NaN instead of a believable zero.
    return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN;
  };
  // The counter keeps growing, in seconds, so the difference matters: 1.2 before and 1.25 after
  // give 50 ms.
  const before = await scriptSeconds();
  await work();
  const after = await scriptSeconds();
  await session.detach();
  return (after - before) * 1000;
}
