import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Where the library lies under "native", by operating system and processor. */
const engineLibraryLocation: Partial<Record<string, readonly [folder: string, file: string]>> = {
  'darwin/arm64': ['mac-arm64', 'libkelvra_engine.dylib'],
  'win32/x64': ['win-x64', 'kelvra_engine.dll'],
};

/** The library's path in the first of the folders that holds it. */
export function findEngineLibrary(
  platform: string,
  arch: string,
  folders: readonly string[],
): string | undefined {
  const location = engineLibraryLocation[`${platform}/${arch}`];
  return location && folders.map((folder) => join(folder, 'native', ...location)).find(existsSync);
}

/** Lets the system find the libraries that lie beside the engine. */
export function listFolderInPath(folder: string): void {
  const path = process.env.PATH ?? '';
  if (!path.split(delimiter).includes(folder)) process.env.PATH = `${folder}${delimiter}${path}`;
}
