import { build } from 'esbuild';
import { launchStudio } from '../e2e/launch';

/** Starts the program with a module of its own in the page, for a benchmark to call: `ask('drawTime()')`. */
export async function launchWithScript(entryPoint: string) {
  const { outputFiles } = await build({
    entryPoints: [entryPoint],
    outdir: 'dist-host/bench',
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'bench',
    jsx: 'automatic',
    define: {
      'process.env.NODE_ENV': '"production"',
      __KELVRA_PACKAGE_KEY__: JSON.stringify(__KELVRA_PACKAGE_KEY__),
    },
  });
  const script = outputFiles.find(({ path }) => path.endsWith('.js'))?.text;
  const studio = await launchStudio();
  await studio.page.evaluate(`${script}; globalThis.bench = bench; 0`);
  return {
    ask: async (call: string) => Number(await studio.page.evaluate(`bench.${call}`)),
    close: () => studio.close(),
  };
}
