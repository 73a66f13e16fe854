/*
 * Answers the update requests that arrive over IPC: the version, a check, a download and the
 * hand-over to the installer. The download reports its progress to the page that asked for it, and
 * installing takes the path of a file that is already on disk. Apart from these handlers,
 * `startAutoUpdater` begins background checks for packaged, non-portable programs.
 */
import { existsSync } from 'node:fs';
import { app, shell } from 'electron';
import type { HostOutcome } from '../../bridge/hostRecords';
import { consoleBaseUrl } from '../consoleAddress';
import { handle, sendTo } from '../ipc';
import { checkInBackground } from './backgroundUpdates';
import { checkForUpdate } from './checkForUpdate';
import { downloadUpdate } from './downloadUpdate';

/** Leaves the system time to open the installer before the program quits. */
const installerHandOverMs = 1200;

export function registerUpdateHandlers(): void {
  handle('app:getVersion', () => app.getVersion());
  handle('update:check', (_event, channel) =>
    checkForUpdate(
      { version: app.getVersion(), platform: process.platform, consoleBaseUrl },
      channel || undefined,
    ),
  );
  handle('update:download', (event, download) =>
    downloadUpdate(download, (progress) =>
      sendTo(event.sender, 'update:download-progress', progress),
    ),
  );
  handle('update:install', (_event, installerPath) => installUpdate(installerPath));
}

async function installUpdate(installerPath: string): Promise<HostOutcome> {
  if (!existsSync(installerPath)) {
    return { ok: false, error: 'The downloaded installer is no longer available.' };
  }
  // `openPath` does not reject when opening fails: it resolves with a message, or with an empty
  // string on success.
  const error = await shell.openPath(installerPath);
  if (error) return { ok: false, error };
  // The timer lets the result reach the page before the program quits.
  setTimeout(() => app.quit(), installerHandOverMs);
  return { ok: true };
}

/** Updates an installed program by itself; a portable one has no place to install to. */
export async function startAutoUpdater(): Promise<void> {
  if (!app.isPackaged || 'PORTABLE_EXECUTABLE_FILE' in process.env) return;
  // Imported only here, so that development and portable runs never load the updater.
  const { default: platform } = await import('electron-updater');
  checkInBackground(platform.autoUpdater);
}
