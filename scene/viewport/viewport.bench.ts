import { build } from 'esbuild';
import { launchStudio } from '../../e2e/launch';
import { measure } from '../../scripts/benchHarness';

const { outputFiles } = await build({
  entryPoints: ['scene/viewport/testing/frameCost.tsx'],
  outdir: 'dist-host/bench',
  bundle: true,
  write: false,
  format: 'iife',
  globalName: 'viewport',
  jsx: 'automatic',
  define: {
    'process.env.NODE_ENV': '"production"',
    __KELVRA_PACKAGE_KEY__: JSON.stringify(__KELVRA_PACKAGE_KEY__),
  },
});
const script = outputFiles.find(({ path }) => path.endsWith('.js'))?.text;
const studio = await launchStudio();
const ask = async (call: string) => Number(await studio.page.evaluate(`viewport.${call}`));
await studio.page.evaluate(`${script}; globalThis.viewport = viewport; 0`);
await ask('openScene()');
await measure('3D scene: a frame with three models, against drawing the same in bare three.js', {
  ours: () => ask('frameTime()'),
  bare: () => ask('bareFrameTime()'),
  limit: 1.5,
});
await studio.close();
