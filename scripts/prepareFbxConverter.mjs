import { chmodSync, copyFileSync, existsSync, mkdirSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** @type {Record<string, { packaged: string, shipped: string }>} */
const converters = {
  'darwin-arm64': { packaged: 'Darwin/FBX2glTF', shipped: 'fbx2gltf-darwin-arm64' },
  'darwin-x64': { packaged: 'Darwin/FBX2glTF', shipped: 'fbx2gltf-darwin-x64' },
  'win32-x64': { packaged: 'Windows_NT/FBX2glTF.exe', shipped: 'fbx2gltf-windows-x64.exe' },
  'win32-arm64': { packaged: 'Windows_NT/FBX2glTF.exe', shipped: 'fbx2gltf-windows-x64.exe' },
  'linux-x64': { packaged: 'Linux/FBX2glTF', shipped: 'fbx2gltf-linux-x86_64' },
};

/**
 * Puts this platform's FBX converter into a folder. Its package leaves out the run bit.
 * @param {string} [folder]
 * @returns {boolean} false when there is no converter for this platform
 */
export function prepareFbxConverter(folder = locate('../bin')) {
  const converter = converters[`${process.platform}-${process.arch}`];
  if (!converter) return false;
  const source = locate(`../node_modules/fbx2gltf/bin/${converter.packaged}`);
  const target = join(folder, converter.shipped);
  if (existsSync(target)) return true;
  if (!existsSync(source)) return false;
  mkdirSync(folder, { recursive: true });
  // Broken off, half a converter would count as there.
  const draft = `${target}.part`;
  copyFileSync(source, draft);
  chmodSync(draft, 0o755);
  renameSync(draft, target);
  return true;
}

/** @param {string} path */
function locate(path) {
  return fileURLToPath(new URL(path, import.meta.url));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  console.log(
    prepareFbxConverter()
      ? 'The FBX converter is in place.'
      : 'There is no FBX converter for this platform: FBX models cannot be imported.',
  );
}
