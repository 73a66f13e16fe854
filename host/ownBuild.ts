import { copyFileSync, existsSync, linkSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { endWithProgram } from './endWithProgram';
import { isOtherLiving } from './files/drafts';

/** Folders beside the built page that it may fetch from, by the first part of the path. */
export const sharedFolders: ReadonlySet<string> = new Set([
  'templates',
  'models',
  'native',
  'dist-engine',
]);

let ownFolder: string | undefined;
let hostFolder = import.meta.dirname;

/** Where the program finds the files that its page is served from. */
export function buildFolder(): string {
  return ownFolder ?? app.getAppPath();
}

/** The file that sets up the bridge in every new window. */
export function preloadPath(): string {
  return join(hostFolder, 'preload.cjs');
}

/**
 * The page loads its parts only as it needs them, and by then another build may have taken their place:
 * a program that runs from its checkout makes links to the files that it begins with. `npm start` also
 * sees by them that an editor may be open.
 */
export function keepOwnBuild(): void {
  if (app.isPackaged) return;
  const program = app.getAppPath();
  const openFolder = join(program, 'dist-host', 'open');
  const folder = join(openFolder, `${process.pid}`);
  mkdirSync(openFolder, { recursive: true });
  for (const name of readdirSync(openFolder)) {
    if (!isOtherLiving(Number(name))) remove(join(openFolder, name));
  }
  endWithProgram(() => remove(folder));
  for (const name of ['dist', ...sharedFolders]) linkFiles(join(program, name), join(folder, name));
  const ownHost = join(folder, 'dist-host');
  linkFiles(hostFolder, ownHost);
  ownFolder = folder;
  hostFolder = ownHost;
}

function remove(folder: string): void {
  rmSync(folder, { recursive: true, force: true });
}

function linkFiles(source: string, target: string): void {
  if (!existsSync(source)) return;
  mkdirSync(target, { recursive: true });
  for (const entry of readdirSync(source, { withFileTypes: true })) {
    const [from, to] = [join(source, entry.name), join(target, entry.name)];
    if (entry.isDirectory()) linkFiles(from, to);
    else linkFile(from, to);
  }
}

function linkFile(from: string, to: string): void {
  try {
    linkSync(from, to);
  } catch {
    // Not every disk knows links.
    copyFileSync(from, to);
  }
}
