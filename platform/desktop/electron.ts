/**
 * The part of the `electron` module that the host uses, on an installed Chromium. Builds put it in
 * the module's place where the real shell can't be had; the members are checked against its types.
 */
import { existsSync, statSync } from 'node:fs';
import type * as Electron from 'electron';
import { app } from './app';
import { BrowserWindow } from './browserWindow';
import { serveScheme } from './loopbackServer';
import { onScript } from './script';

export { app } from './app';
export { BrowserWindow } from './browserWindow';
export { dialog } from './dialog';
export { ipcMain } from './ipcMain';
export { Menu } from './menu';
export { safeStorage } from './safeStorage';
export { session } from './session';
export { shell } from './systemShell';

onScript('quit', () => app.quit());

export const protocol: Pick<Electron.Protocol, 'handle' | 'registerSchemesAsPrivileged'> = {
  registerSchemesAsPrivileged() {},
  handle: (scheme, handler) => serveScheme(scheme, handler as never),
};

export const nativeImage = {
  /** Only tells whether there is a picture: the browser draws its own window icon. */
  createFromPath: (path: string) => ({
    isEmpty: () => !existsSync(path) || statSync(path).size === 0,
  }),
};

export const screen = {
  getDisplayMatching(bounds: Electron.Rectangle): Pick<Electron.Display, 'bounds' | 'scaleFactor'> {
    const window = BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0];
    return { bounds, scaleFactor: window?.place().scaleFactor ?? 1 };
  },
};
