/*
 * Gathers what an engine page is told about the host's process and, if a path is set, appends the
 * page's log lines to a file. The log is opened on the first request for settings, and the outcome
 * is kept for later ones.
 */
import { messageOf } from '../../base/messageOf';
import { openAppendedFile } from '../../bridge/engine/appendedFile';
import { ipcMain } from '../desktop/ipcMain';
import { type EnginePageSettings, logChannel } from './pageSettings';

/** The environment holds secrets too: a page is told only these. */
const sharedSettings = [
  'KELVRA_BENCH_LOG',
  'KELVRA_NATIVE_STATS',
  'KELVRA_PRESENT',
  'KELVRA_STANDIN_ENGINE',
];

let logFailure: string | null | undefined;

export function enginePageSettings(): EnginePageSettings {
  // Undefined means not tried yet. Opening again would add a second listener, and each line would
  // be written twice.
  if (logFailure === undefined) logFailure = openLog();
  const { platform, arch, pid, versions, env } = process;
  const environment = Object.fromEntries(sharedSettings.map((name) => [name, env[name]]));
  return { platform, arch, pid, versions, environment, logFailure };
}

function openLog(): string | null {
  const path = process.env.KELVRA_BENCH_LOG?.trim();
  if (!path) return null;
  try {
    const append = openAppendedFile(path);
    ipcMain.on(logChannel, (_event: unknown, text: unknown) => append(String(text)));
    return null;
  } catch (error) {
    return messageOf(error);
  }
}
