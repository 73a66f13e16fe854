import { spawn } from 'node:child_process';
import { dirname } from 'node:path';
import type * as Electron from 'electron';
import { scriptedAnswer } from './script';

const openers: Partial<Record<NodeJS.Platform, readonly string[]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/** Hands files and addresses to the system, without a command line that they could change. */
export const shell: Pick<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder'> = {
  async openExternal(url) {
    if (!scriptedAnswer('openExternal', { url })) await openInSystem(url);
  },

  async openPath(path) {
    const scripted = scriptedAnswer('openPath', { path });
    if (scripted) return String(scripted.result);
    return openInSystem(path).then(
      () => '',
      (error: Error) => error.message,
    );
  },

  showItemInFolder(path) {
    if (scriptedAnswer('showItemInFolder', { path })) return;
    openInSystem(dirname(path)).catch((error: Error) => console.error(error.message));
  },
};

function openInSystem(target: string): Promise<void> {
  const [program = 'xdg-open', ...options] = openers[process.platform] ?? ['xdg-open'];
  return new Promise((resolve, reject) => {
    // The program it starts, often the author's browser, must not end with Ctrl+C in our terminal.
    const opener = spawn(program, [...options, target], { stdio: 'ignore', detached: true });
    opener.once('error', () => reject(new Error(`The system has no program to open ${target}.`)));
    opener.once('exit', (code) => {
      if (code === 0) resolve();
      else reject(new Error(`The system could not open ${target}.`));
    });
  });
}
