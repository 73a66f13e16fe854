/*
 * Connects the page's requests for dialogs, files, folders, store links and the main window's
 * place to the functions that carry them out. A save joins the parts that the page sent earlier
 * with the bytes that come last, then goes through `replaceFile` with the user data folder as the
 * place for old content. `tidyAfterCrash` looks in that same folder, so the two must agree on it.
 */
import { access, readFile } from 'node:fs/promises';
import { app, shell } from 'electron';
import { asBytes } from '../bytes';
import { handle } from '../ipc';
import { temporaryFolderOfRun } from '../temporaryFolder';
import { openDirectory, openFile, openFiles, saveFile } from './dialogs';
import { removeDeadDrafts } from './drafts';
import { keepFilePart, takeFileParts } from './incomingParts';
import { contentBounds, nativeHandle } from './mainWindowPlace';
import { replaceFile } from './replaceFile';
import { storeLink } from './storeLink';
import { restoreUnfinished } from './writeInPlace';

export function registerFileHandlers(): void {
  handle('dialog:openFile', (_event, filters) => openFile(filters));
  handle('dialog:openFiles', (_event, filters) => openFiles(filters));
  handle('dialog:saveFile', (_event, defaultPath, filters) => saveFile(defaultPath, filters));
  handle('dialog:openDirectory', openDirectory);
  handle('fs:readFile', (_event, path) => readAuthorFile(path));
  // With a `partsId`, these bytes are only the end of the file, and the parts kept for the same
  // page go before them. If those are gone, `takeFileParts` throws before anything is written.
  handle('fs:writeFile', (event, path, bytes, partsId) =>
    writeAuthorFile(path, takeFileParts(event.sender, partsId, asBytes(bytes))),
  );
  handle('fs:sendFilePart', (event, id, bytes) => keepFilePart(event.sender, id, asBytes(bytes)));
  handle('fs:revealItem', (_event, path) => revealItem(path));
  // `temp` gives this run's own folder and not the system's shared one.
  handle('app:getPath', (_event, name) =>
    name === 'temp'
      ? temporaryFolderOfRun()
      : app.getPath(name as Parameters<typeof app.getPath>[0]),
  );
  handle('shell:openExternal', (_event, url) => openStorePage(url));
  handle('window:contentBounds', contentBounds);
  handle('window:nativeHandle', nativeHandle);
}

/** Mends what an earlier run was killed in the middle of. */
export async function tidyAfterCrash(): Promise<void> {
  const folder = app.getPath('userData');
  // The two can run side by side: one removes drafts lying directly in the folder, the other works
  // in a folder below it.
  await Promise.all([removeDeadDrafts(folder), restoreUnfinished(folder)]);
}

async function readAuthorFile(path: string): Promise<Uint8Array> {
  try {
    return await readFile(path);
  } catch (error) {
    // Only the log passes over a missing file; the caller gets the error either way.
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
      console.error('Error reading file:', error);
    }
    throw error;
  }
}

async function writeAuthorFile(path: string, parts: readonly Uint8Array[]): Promise<true> {
  try {
    await replaceFile(path, parts, app.getPath('userData'));
    return true;
  } catch (error) {
    console.error('Error writing file:', error);
    throw error;
  }
}

async function revealItem(path: string): Promise<boolean> {
  try {
    // The platform says nothing about an item that is not there.
    await access(path);
    shell.showItemInFolder(path);
    return true;
  } catch (error) {
    console.error('Error revealing file:', error);
    return false;
  }
}

/**
 * What is opened is the address as `storeLink` gives it back, not the page's own text. A refused
 * address and a failed opening both answer `ok: false`.
 */
async function openStorePage(address: unknown): Promise<{ ok: boolean }> {
  const link = storeLink(address);
  if (!link) return { ok: false };
  return shell.openExternal(link).then(
    () => ({ ok: true }),
    () => ({ ok: false }),
  );
}
