/*
 * Shows the system's open and save dialogs and turns their outcome into paths or loaded files. The
 * open functions go through `choosePaths`, which reports cancelling as an empty list; its callers
 * make null of that. A dialog belongs to the main window when there is one and stands alone
 * otherwise.
 */
import { readFile } from 'node:fs/promises';
import { basename } from 'node:path';
import { dialog, type OpenDialogOptions, type SaveDialogOptions } from 'electron';
import type { FileFilter, OpenedFile } from '../../bridge/hostRecords';
import { getMainWindow } from '../windows';

const allFiles: readonly FileFilter[] = [{ name: 'All Files', extensions: ['*'] }];

export async function openFile(filters?: readonly FileFilter[]): Promise<OpenedFile | null> {
  const [path] = await choosePaths({ properties: ['openFile'], filters: shown(filters) });
  return path ? readOpened(path) : null;
}

export async function openFiles(filters?: readonly FileFilter[]): Promise<OpenedFile[] | null> {
  const paths = await choosePaths({
    properties: ['openFile', 'multiSelections'],
    filters: shown(filters),
  });
  // The files are read at once, yet the result keeps the order of the chosen paths. One unreadable
  // file rejects the whole request, so no partial list comes back.
  return paths.length ? Promise.all(paths.map(readOpened)) : null;
}

export async function openDirectory(): Promise<string | null> {
  const [folder] = await choosePaths({
    properties: ['openDirectory', 'createDirectory'],
    buttonLabel: 'Choose export location',
  });
  return folder ?? null;
}

export async function saveFile(
  defaultPath: string,
  filters?: readonly FileFilter[],
): Promise<string | null> {
  const options: SaveDialogOptions = { defaultPath, filters: shown(filters) };
  const window = getMainWindow();
  const choice = await (window
    ? dialog.showSaveDialog(window, options)
    : dialog.showSaveDialog(options));
  // An empty path counts as no choice too, hence `||` and not `??`.
  return choice.canceled ? null : choice.filePath || null;
}

async function choosePaths(options: OpenDialogOptions): Promise<string[]> {
  const window = getMainWindow();
  const choice = await (window
    ? dialog.showOpenDialog(window, options)
    : dialog.showOpenDialog(options));
  return choice.canceled ? [] : choice.filePaths;
}

/**
 * The default applies only to undefined; an empty list stays empty. Copying turns the readonly
 * arrays into the mutable ones that Electron's types ask for.
 */
function shown(filters: readonly FileFilter[] = allFiles) {
  return filters.map(({ name, extensions }) => ({ name, extensions: [...extensions] }));
}

async function readOpened(filePath: string): Promise<OpenedFile> {
  return { filePath, fileName: basename(filePath), data: await readFile(filePath) };
}
