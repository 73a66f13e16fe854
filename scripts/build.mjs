import { fileURLToPath } from 'node:url';
import { buildConstants } from './settings.mjs';

const projectFolder = fileURLToPath(new URL('..', import.meta.url));

/**
 * The shells that the host is built for; the stand-in's own module takes the place of the real one.
 * @type {Record<'electron' | 'standin', { platform: 'node' | 'browser', alias: Record<string, string> }>}
 */
const shells = {
  electron: { platform: 'node', alias: {} },
  standin: { platform: 'browser', alias: { electron: './platform/desktop/page/electron.ts' } },
};

/** Builds the page into `dist/`, and the host with its bridge script into `dist-host/<shell>/`. */
export async function buildProgram() {
  await Promise.all([buildPage(), buildHost()]);
}

async function buildPage() {
  const { build } = await import('vite');
  await build({ root: projectFolder, logLevel: 'warn' });
}

export async function buildHost() {
  const { build } = await import('esbuild');
  /** @type {import('esbuild').BuildOptions} */
  const common = {
    absWorkingDir: projectFolder,
    bundle: true,
    target: 'es2023',
    sourcemap: true,
    logLevel: 'warning',
  };
  const jobs = Object.entries(shells).flatMap(([name, { platform, alias }]) => [
    build({
      ...common,
      entryPoints: ['host/main.ts'],
      outfile: `dist-host/${name}/main.js`,
      platform: 'node',
      format: 'esm',
      packages: 'external',
      alias: name === 'standin' ? { electron: './platform/desktop/electron.ts' } : {},
    }),
    build({
      ...common,
      entryPoints: ['bridge/preload.ts'],
      outfile: `dist-host/${name}/preload.cjs`,
      platform,
      format: platform === 'node' ? 'cjs' : 'iife',
      sourcemap: false,
      external: platform === 'node' ? ['electron', 'koffi'] : [],
      alias,
      conditions: name === 'standin' ? ['standin', 'module'] : [],
      define: buildConstants(),
    }),
  ]);
  await Promise.all(jobs);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildProgram();
