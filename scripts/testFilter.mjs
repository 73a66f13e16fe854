/*
 * Packs a template folder into an encrypted filter package and offers it to Vite under one fixed
 * file name. The dev server packs again on each request, while a build emits the package once as
 * an asset. Packing reads the manifest and files from disk and calls the program's own codec,
 * which is TypeScript and so is bundled by esbuild first.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildConstants } from './settings.mjs';

const projectFolder = fileURLToPath(new URL('..', import.meta.url));
const filterFolder = join(projectFolder, 'templates/cat_ears');

/**
 * Serves and builds the filter that the engine status view loads. It can't be checked in: packages are
 * encrypted with the key of the machine that builds the program.
 * @returns {import('vite').Plugin}
 */
export function testFilter() {
  const fileName = 'bunny_face.kelvra';
  return {
    name: 'test-filter',
    configureServer({ middlewares }) {
      middlewares.use(`/${fileName}`, (_request, response, next) => {
        // Passing `next` as the rejection handler makes a failed packing an error response instead
        // of a request that never ends.
        packFilter().then((bytes) => response.end(bytes), next);
      });
    },
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName, source: await packFilter() });
    },
  };
}

async function packFilter() {
  const { encryptKelvraPackage } = await loadCodec();
  const manifest = JSON.parse(readFileSync(join(filterFolder, 'manifest.json'), 'utf8'));
  // Keys are paths relative to the filter folder with forward slashes, so `assets\ear.png` on
  // Windows becomes `assets/ear.png`.
  const assets = new Map(
    ['assets', 'shaders'].flatMap((folder) =>
      readdirSync(join(filterFolder, folder), { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile())
        .map((entry) => join(entry.parentPath, entry.name))
        .sort()
        .map((file) => [relative(filterFolder, file).split(sep).join('/'), readFileSync(file)]),
    ),
  );
  return encryptKelvraPackage({ manifest, assets });
}

async function loadCodec() {
  const { build } = await import('esbuild');
  const { outputFiles } = await build({
    absWorkingDir: projectFolder,
    entryPoints: ['document/package/kelvraCodec.ts'],
    bundle: true,
    write: false,
    platform: 'node',
    format: 'esm',
    define: buildConstants(),
  });
  const code = Buffer.from(outputFiles[0]?.contents ?? []).toString('base64');
  // A data URL lets Node import the bundle from memory, since `write: false` leaves no file to
  // import.
  return import(`data:text/javascript;base64,${code}`);
}
