import { chmodSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildEngine } from './buildEngine.mjs';
import { buildConstants } from './settings.mjs';
import { projectFolder, removeBuild } from './steps.mjs';

/**
 * The shells that the host is built for. The stand-in's own modules take the place of the real one's,
 * and its bridge script runs in a browser instead of Node.
 * @type {Record<string, { host: import('esbuild').BuildOptions, bridge: import('esbuild').BuildOptions }>}
 */
const shells = {
  electron: {
    host: {},
    bridge: { platform: 'node', format: 'cjs', external: ['electron', 'koffi'] },
  },
  standin: {
    host: { alias: { electron: './platform/desktop/electron.ts' } },
    bridge: {
      platform: 'browser',
      format: 'iife',
      alias: { electron: './platform/desktop/page/electron.ts' },
      conditions: ['standin', 'module'],
    },
  },
};

/**
 * Builds the page into `dist/`, the engine's workers into `dist-engine/`, and the host with its bridge
 * script into `dist-host/<shell>/`.
 */
export async function buildProgram() {
  await Promise.all([buildPage(), buildAllButPage()]);
  // They hold the package key, which is nobody else's.
  for (const folder of ['dist', 'dist-engine', 'dist-host']) {
    chmodSync(join(projectFolder, folder), 0o700);
  }
}

/** What development needs beside the page, which is served from its sources. */
export async function buildAllButPage() {
  await Promise.all([buildHost(), buildEngine()]);
}

async function buildPage() {
  const { build } = await import('vite');
  await build({ root: projectFolder, logLevel: 'warn' });
}

async function buildHost() {
  const { build } = await import('esbuild');
  for (const name of Object.keys(shells)) await removeBuild(`dist-host/${name}`);
  /** @type {import('esbuild').BuildOptions} */
  const common = {
    absWorkingDir: projectFolder,
    bundle: true,
    target: 'es2023',
    logLevel: 'warning',
  };
  const jobs = Object.entries(shells).flatMap(([name, { host, bridge }]) => [
    build({
      ...common,
      entryPoints: ['host/main.ts'],
      outfile: `dist-host/${name}/main.js`,
      platform: 'node',
      format: 'esm',
      packages: 'external',
      sourcemap: true,
      ...host,
    }),
    build({
      ...common,
      entryPoints: ['bridge/preload.ts'],
      outfile: `dist-host/${name}/preload.cjs`,
      define: buildConstants(),
      ...bridge,
    }),
  ]);
  await Promise.all(jobs);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildProgram();
