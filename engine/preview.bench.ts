/*
 * Bundles a testing module, loads it into a launched Studio page and measures an edit's longest
 * freeze against the time to build its package.
 */
import { build } from 'esbuild';
import { launchStudio } from '../e2e/launch';
import { measure } from '../scripts/benchHarness';

const textureBytes = 20 * 1024 * 1024;

const { outputFiles } = await build({
  entryPoints: ['engine/testing/editFreeze.ts'],
  bundle: true,
  write: false,
  format: 'iife',
  globalName: 'preview',
  define: { __KELVRA_PACKAGE_KEY__: JSON.stringify(__KELVRA_PACKAGE_KEY__) },
});
const studio = await launchStudio();
const ask = async (call: string) => Number(await studio.page.evaluate(`preview.${call}`));
// The global keeps the bundle reachable for later calls. The closing 0 makes the evaluation return
// a plain number instead of the module object.
await studio.page.evaluate(`${outputFiles[0]?.text}; globalThis.preview = preview; 0`);
await ask(`startLargeFilter(${textureBytes})`);
await measure('Preview: the longest freeze of an edit, against building its package', {
  ours: () => ask('longestFreeze()'),
  bare: () => ask('packageTime()'),
  limit: 1,
});
await studio.close();
