import { failureMessage } from '../failureMessage';

export const updaterFirstCheckDelayMs = 15_000;
export const updaterIntervalMs = 4 * 60 * 60 * 1000;

/** What is used of the platform's updater. */
export interface PlatformUpdater {
  autoDownload: boolean;
  autoInstallOnAppQuit: boolean;
  on(event: 'error', listener: (error: Error) => void): unknown;
  checkForUpdatesAndNotify(): Promise<unknown>;
}

/** Looks for updates for as long as the program runs, without keeping it running. */
export function checkInBackground(updater: PlatformUpdater): void {
  updater.autoDownload = true;
  updater.autoInstallOnAppQuit = true;
  updater.on('error', logFailure);
  const check = () => void updater.checkForUpdatesAndNotify().catch(logFailure);
  setTimeout(() => {
    check();
    setInterval(check, updaterIntervalMs).unref();
  }, updaterFirstCheckDelayMs).unref();
}

function logFailure(error: unknown): void {
  console.error('[updater] check failed:', failureMessage(error));
}
