/**
 * `npm run bench`: builds, then runs each `*.bench.ts` in a process of its own. See benchHarness.ts.
 * `npm run bench -- bridge` runs only those with "bridge" in their path.
 */
import { spawnSync } from 'node:child_process';
import { readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { buildProgram } from './build.mjs';
import { prepareMachine } from './prepare.mjs';
import { buildConstants } from './settings.mjs';
import { projectFolder, step } from './steps.mjs';

/**
 * Compared with the bare name of an entry at any depth, so a nested `dist` is passed over too.
 */
const skipped = new Set(['node_modules', 'dist', 'dist-host', '.git']);
const outputFolder = join(projectFolder, 'dist-host', 'bench');

await prepareMachine();
await step('Building the program', buildProgram);

/**
 * Loaded here because a static import would be resolved before `prepareMachine` has run.
 */
const { build } = await import('esbuild');
let failures = 0;
/**
 * Without an argument this is the empty string, which every path includes, so all benchmarks run.
 */
const wanted = process.argv[2] ?? '';
for (const file of findBenchmarks('.').filter((path) => path.includes(wanted))) {
  // Keeps the source's folders, so benchmarks of the same name don't overwrite each other. Being
  // inside the project also lets Node find the external packages in its `node_modules`.
  const outfile = join(outputFolder, file.replace(/\.ts$/, '.mjs'));
  await build({
    absWorkingDir: projectFolder,
    entryPoints: [file],
    outfile,
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'es2023',
    packages: 'external',
    alias: { electron: './platform/desktop/electron.ts' },
    define: buildConstants(),
    logLevel: 'warning',
  });
  const { status } = spawnSync(process.execPath, [outfile], {
    cwd: projectFolder,
    stdio: 'inherit',
  });
  // A process ended by a signal has a null status and counts as failed too; the remaining
  // benchmarks still run.
  if (status !== 0) {
    console.error(`${file} failed.`);
    failures += 1;
  }
}
rmSync(outputFolder, { recursive: true, force: true });
// A ratio above its limit is only printed by `measure`, so it doesn't change this exit code.
process.exit(failures ? 1 : 0);

/**
 * @param {string} folder
 * @returns {string[]}
 */
function findBenchmarks(folder) {
  return readdirSync(join(projectFolder, folder), { withFileTypes: true })
    .filter((entry) => !skipped.has(entry.name))
    .flatMap((entry) => {
      const path = join(folder, entry.name);
      if (entry.isDirectory()) return findBenchmarks(path);
      return path.endsWith('.bench.ts') ? [path] : [];
    });
}
