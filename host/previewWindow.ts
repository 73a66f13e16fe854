import type { BrowserWindow } from 'electron';
import type { PreviewWindowState } from '../bridge/hostRecords';
import { handle, onMessage, sendTo } from './ipc';
import { createPageWindow, loadPage } from './pageWindow';
import { getMainPage } from './windows';

const previewWindowSize = { width: 420, height: 760, minWidth: 240, minHeight: 360 };

let previewWindow: BrowserWindow | null = null;
/** Outlives the window, but not the program. */
let previewAlwaysOnTop = true;

export function registerPreviewWindow(): void {
  handle('preview:open', () => {
    openPreviewWindow();
    return previewState();
  });
  handle('preview:close', () => {
    closePreviewWindow();
    return previewState();
  });
  handle('preview:setAlwaysOnTop', (_event, pinned) => {
    previewAlwaysOnTop = Boolean(pinned);
    const window = openWindow();
    if (window) applyPin(window);
    return previewState();
  });
  handle('preview:getState', () => previewState());
  onMessage('preview:pushState', (_event, state) =>
    sendTo(openWindow()?.webContents, 'preview:state', state),
  );
  // Said by every fresh page once it listens: what the editor pushed before would be lost.
  onMessage('preview:ready', () => {
    sendTo(getMainPage(), 'preview:windowState', previewState());
    sendTo(getMainPage(), 'preview:requestState');
  });
}

export function openPreviewWindow(): void {
  const open = openWindow();
  if (open) {
    open.focus();
    return;
  }
  const window = createPageWindow({
    ...previewWindowSize,
    title: 'Preview',
    backgroundColor: '#000000',
    alwaysOnTop: previewAlwaysOnTop,
    // On macOS only a panel floats above another program's full screen.
    ...(process.platform === 'darwin' ? { type: 'panel' } : {}),
  });
  previewWindow = window;
  applyPin(window);
  window.on('closed', () => {
    if (previewWindow === window) previewWindow = null;
    sendTo(getMainPage(), 'preview:windowState', previewState());
  });
  loadPage(window, 'view=preview');
}

export function closePreviewWindow(): void {
  const window = openWindow();
  // At once: the author may ask for another one while this one is still closing.
  previewWindow = null;
  window?.close();
}

function openWindow(): BrowserWindow | null {
  return previewWindow && !previewWindow.isDestroyed() ? previewWindow : null;
}

function previewState(): PreviewWindowState {
  return { open: openWindow() !== null, alwaysOnTop: previewAlwaysOnTop };
}

function applyPin(window: BrowserWindow): void {
  window.setAlwaysOnTop(previewAlwaysOnTop, 'floating');
  window.setVisibleOnAllWorkspaces(previewAlwaysOnTop, {
    visibleOnFullScreen: previewAlwaysOnTop,
    // Otherwise the program would lose its dock icon and menu bar to the pinned window.
    skipTransformProcessType: true,
  });
}
