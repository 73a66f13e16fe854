import { copyFile, mkdir, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { buildConstants } from './settings.mjs';
import { projectFolder, removeBuild } from './steps.mjs';

/** Where the page finds the workers of the engine that comes with the program. */
export const engineFolder = 'dist-engine';

export const trackerPackages = ['face_mesh', 'selfie_segmentation', 'hands'];

/** Every browser that the program runs on has the faster instructions. */
const unusedFile =
  /(_solution_wasm_bin\.(js|wasm)|_full\.tflite|\.d\.ts|package\.json|README\.md)$/;

/** Builds the engine's workers and puts the trackers' files beside them. */
export async function buildEngine() {
  const { build } = await import('esbuild');
  await removeBuild(engineFolder);
  await mkdir(join(projectFolder, engineFolder), { recursive: true });
  await Promise.all([
    build({
      absWorkingDir: projectFolder,
      entryPoints: {
        drawing: 'platform/engine/drawing/worker.ts',
        tracking: 'platform/engine/tracking/worker.ts',
      },
      outdir: engineFolder,
      bundle: true,
      format: 'iife',
      target: 'es2023',
      logLevel: 'warning',
      define: buildConstants(),
      // Only asked for where there is no browser.
      external: ['fs', 'module', 'path', 'url', 'crypto', 'child_process'],
    }),
    copyFile(
      join(projectFolder, 'node_modules/wasmoon/dist/glue.wasm'),
      join(projectFolder, engineFolder, 'glue.wasm'),
    ),
    ...trackerPackages.map(copyTracker),
  ]);
}

/** @param {string} name */
async function copyTracker(name) {
  const source = join(projectFolder, 'node_modules/@mediapipe', name);
  const target = join(projectFolder, engineFolder, 'trackers', name);
  await mkdir(target, { recursive: true });
  const files = (await readdir(source)).filter((file) => !unusedFile.test(file));
  await Promise.all(files.map((file) => copyFile(join(source, file), join(target, file))));
}
