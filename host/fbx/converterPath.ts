import { access, constants } from 'node:fs/promises';
import { shippedExecutable } from '../programFolder';

/** Looked up on the search path when the program has no converter of its own. */
export const systemConverter = 'fbx2gltf';

/** Where the converter that ships with the program lies. */
export function resolveFbx2gltfPath(): string {
  const path = shippedExecutable(converterFileName(process.platform, process.arch));
  console.log(`[FBX Converter] Looking for binary at: ${path}`);
  return path;
}

function converterFileName(platform: string, processor: string): string {
  if (platform === 'darwin') return `fbx2gltf-darwin-${processor === 'arm64' ? 'arm64' : 'x64'}`;
  return platform === 'win32' ? 'fbx2gltf-windows-x64.exe' : 'fbx2gltf-linux-x86_64';
}

/** The converter to run: the shipped one where it may be executed. */
export async function usableConverter(): Promise<string> {
  const shipped = resolveFbx2gltfPath();
  return access(shipped, constants.X_OK).then(
    () => shipped,
    () => systemConverter,
  );
}
