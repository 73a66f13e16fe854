import type { BrowserWindow, WebContents } from 'electron';

let mainWindow: BrowserWindow | null = null;

/** The main editor window; null before it exists, after it has closed and once it is destroyed. */
export function getMainWindow(): BrowserWindow | null {
  return mainWindow && !mainWindow.isDestroyed() ? mainWindow : null;
}

export function getMainPage(): WebContents | null {
  return getMainWindow()?.webContents ?? null;
}

export function setMainWindow(window: BrowserWindow): void {
  mainWindow = window;
}

/** Forgets a window that has closed, unless another one took its place meanwhile. */
export function forgetMainWindow(window: BrowserWindow): void {
  if (mainWindow === window) mainWindow = null;
}
