import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildConstants } from './settings.mjs';

const projectFolder = fileURLToPath(new URL('..', import.meta.url));
const filterFolder = join(projectFolder, 'templates/cat_ears');

/**
 * Packs the filter that the engine status view loads. It can't be checked in: packages are encrypted
 * with the key of the machine that builds the program.
 * @param {string} path
 */
export async function writeTestFilter(path) {
  const { encryptKelvraPackage } = await loadCodec();
  const manifest = JSON.parse(readFileSync(join(filterFolder, 'manifest.json'), 'utf8'));
  const assets = new Map(
    ['assets', 'shaders'].flatMap((folder) =>
      readdirSync(join(filterFolder, folder), { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile())
        .map((entry) => join(entry.parentPath, entry.name))
        .sort()
        .map((file) => [relative(filterFolder, file).split(sep).join('/'), readFileSync(file)]),
    ),
  );
  writeFileSync(path, await encryptKelvraPackage({ manifest, assets }));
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
  return import(`data:text/javascript;base64,${code}`);
}
