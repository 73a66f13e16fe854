import { BrowserWindow, type BrowserWindowConstructorOptions } from 'electron';
import { appIcon } from './appIcon';
import { preloadPath } from './ownBuild';
import { isOwnPage, pageAddress } from './pageAddress';

/** A hidden window for the program's page, which reaches the system only through the bridge. */
export function createPageWindow(
  options: BrowserWindowConstructorOptions,
  backgroundThrottling = true,
): BrowserWindow {
  const window = new BrowserWindow({
    ...options,
    show: false,
    icon: appIcon,
    webPreferences: {
      preload: preloadPath(),
      contextIsolation: true,
      nodeIntegration: false,
      // The bridge loads the engine library into the page's process.
      sandbox: false,
      backgroundThrottling,
    },
  });
  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }));
  window.webContents.on('will-navigate', (event) => {
    if (!isOwnPage(event.url)) event.preventDefault();
  });
  window.once('ready-to-show', () => {
    if (!window.isDestroyed()) window.show();
  });
  return window;
}

export function loadPage(window: BrowserWindow, query?: string): void {
  window.loadURL(pageAddress(query)).catch((error: unknown) => {
    if (!window.isDestroyed()) console.error('[Main] The page could not be loaded:', error);
  });
}
