import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { installedShell } from './desktopShell.mjs';
import { ownGroup, projectFolder } from './steps.mjs';

/** Every program that runs from this checkout has a folder here. */
const openFolder = join(projectFolder, 'dist-host', 'open');

/**
 * Starts the built program, in the desktop shell if there is one.
 * @param {string | undefined} shell
 * @param {string[]} options
 * @param {import('node:child_process').SpawnOptions} settings
 */
export function spawnEditor(shell, options, settings) {
  const asRoot = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  const [program, ...own] = shell
    ? [shell, ...asRoot, projectFolder]
    : [process.execPath, 'dist-host/standin/main.js'];
  return spawn(program, [...own, ...options], {
    ...ownGroup,
    cwd: projectFolder,
    ...settings,
  });
}

/**
 * Has the editor that is open come forward and say so; false when there is none.
 * @param {string[]} [options]
 * @returns {Promise<boolean>}
 */
export async function callOpenEditor(options = []) {
  if (!existsSync(openFolder) || readdirSync(openFolder).length === 0) return false;
  // A build that broke off can't be started, which is no news here.
  const call = spawnEditor(installedShell(), [...options, '--only-if-open'], {
    stdio: ['ignore', 'inherit', 'ignore'],
  });
  const [code] = await once(call, 'exit').catch(() => [1]);
  return code === 0;
}
