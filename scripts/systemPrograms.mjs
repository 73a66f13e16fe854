import { existsSync, statSync } from 'node:fs';
import { basename, delimiter, join } from 'node:path';

export const hasDisplay =
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);

/**
 * Programs the editor needs from the machine it runs on.
 * @type {Record<string, { setting: string, names: string[], places: string[], debian: string, help: string }>}
 */
export const systemPrograms = {
  chromium: {
    setting: 'KELVRA_CHROMIUM',
    names: ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'],
    places: [
      '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
      '/Applications/Chromium.app/Contents/MacOS/Chromium',
      'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
      'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
    ],
    debian: 'chromium',
    help: 'Install Chromium or Chrome, or name its executable in KELVRA_CHROMIUM.',
  },
  ffmpeg: {
    setting: 'KELVRA_FFMPEG',
    names: ['ffmpeg', 'ffmpeg.exe'],
    places: [],
    debian: 'ffmpeg',
    help: 'Install FFmpeg (with libx264 and libwebp), or name its executable in KELVRA_FFMPEG.',
  },
};

/**
 * The executable's path, or undefined when the machine has none. Fails when the chosen one isn't there.
 * @param {keyof typeof systemPrograms} program
 * @returns {string | undefined}
 */
export function findProgram(program) {
  const entry = systemPrograms[program];
  if (!entry) return undefined;
  const chosen = process.env[entry.setting];
  if (!chosen) return findFile([...onSearchPath(entry.names), ...entry.places]);
  const isName = basename(chosen) === chosen;
  const found = findFile(isName ? onSearchPath([chosen]) : [chosen]);
  if (!found) throw new Error(`${entry.setting} names no file: ${chosen}`);
  return found;
}

/** @param {string[]} names */
function onSearchPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
  return folders.flatMap((folder) => names.map((name) => join(folder, name)));
}

/** @param {string[]} paths */
function findFile(paths) {
  return paths.find((path) => existsSync(path) && statSync(path).isFile());
}
