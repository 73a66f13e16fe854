/*
 * Works out, once at import, the program's name, version and the folders it uses, which
 * systemFolder then gives by name. The name comes from package.json and is part of the default
 * userData path, so the program folder has to be found first.
 */
import { existsSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The folder of the program's `package.json`. */
export const programFolder = (() => {
  let folder = dirname(fileURLToPath(import.meta.url));
  // At the root, dirname gives the same folder again, which ends the search even if nothing was
  // found.
  while (!existsSync(join(folder, 'package.json')) && dirname(folder) !== folder) {
    folder = dirname(folder);
  }
  return folder;
})();

const description = JSON.parse(readFileSync(join(programFolder, 'package.json'), 'utf8')) as {
  readonly name: string;
  readonly productName?: string;
  readonly version: string;
};
export const programName = description.productName ?? description.name;
export const programVersion = description.version;

const dataFolders: Partial<Record<NodeJS.Platform, string | undefined>> = {
  darwin: join(homedir(), 'Library', 'Application Support'),
  win32: process.env.APPDATA,
};
/**
 * On Windows without APPDATA, too, this falls through to XDG_CONFIG_HOME and then .config.
 */
const appData =
  dataFolders[process.platform] ?? process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config');

const userDataSwitch = '--user-data-dir=';
/**
 * The first such option counts. Started in /srv, "--user-data-dir=work" makes userData /srv/work;
 * with nothing after the equals sign the default stays.
 */
const chosenUserData = process.argv
  .find((option) => option.startsWith(userDataSwitch))
  ?.slice(userDataSwitch.length);

const folders = new Map<string, string>([
  ['home', homedir()],
  ['appData', appData],
  ['userData', chosenUserData ? resolve(chosenUserData) : join(appData, programName)],
  ['temp', tmpdir()],
  ['exe', process.execPath],
  ['desktop', join(homedir(), 'Desktop')],
  ['documents', join(homedir(), 'Documents')],
  ['downloads', join(homedir(), 'Downloads')],
  ['music', join(homedir(), 'Music')],
  ['pictures', join(homedir(), 'Pictures')],
  ['videos', join(homedir(), 'Videos')],
]);

export function systemFolder(name: string): string {
  const folder = folders.get(name);
  if (!folder) throw new Error(`Failed to get '${name}' path`);
  return folder;
}
