import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { projectFolder, run } from './steps.mjs';
import { hasDisplay } from './systemPrograms.mjs';

const shellFolder = join(projectFolder, 'node_modules', 'electron');
const pathFile = join(shellFolder, 'path.txt');
/** Remembers a failed download until the packages are installed anew. */
const failureFile = join(shellFolder, 'download-failed');
const downloadLimitMs = 180_000;

/** The desktop shell's executable, when it was downloaded. */
export function installedShell() {
  if (!hasDisplay || !existsSync(pathFile)) return undefined;
  const executable = join(shellFolder, 'dist', readFileSync(pathFile, 'utf8'));
  return existsSync(executable) ? executable : undefined;
}

/** The same, downloaded at the first start; undefined where it can't be had. */
export async function findDesktopShell() {
  if (!hasDisplay) return undefined;
  if (!existsSync(pathFile) && !existsSync(failureFile)) {
    console.log('Downloading the desktop shell (once).');
    await run(process.execPath, [join(shellFolder, 'install.js')], {
      limitMs: downloadLimitMs,
    }).catch(() => writeFileSync(failureFile, ''));
  }
  if (existsSync(failureFile)) {
    const file = relative(projectFolder, failureFile);
    console.log(`The desktop shell could not be downloaded. To try again, delete ${file}.`);
  }
  return installedShell();
}
