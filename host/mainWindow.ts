/*
 * Creates the editor's main window and looks after it until it is closed. `createMainWindow` makes
 * the window known through `setMainWindow`, attaches the listeners and only then loads the page,
 * so no early event is missed. When the page's process dies, `recoverPage` reloads it, after a
 * message if crashes follow each other closely. The time of the last crash belongs to the module,
 * so it outlives a single window.
 */
import { type BrowserWindow, dialog } from 'electron';
import { startMcpBridge, stopLivePreview } from './backgroundServers';
import { forgetPageGuard, guardWindowClose, resetCloseGuard } from './closeGuard';
import { isDevelopmentRun } from './pageAddress';
import { createPageWindow, loadPage } from './pageWindow';
import { closePreviewWindow } from './previewWindow';
import { forgetMainWindow, getMainWindow, setMainWindow } from './windows';

/**
 * A crash 10 seconds after the last one counts as a repeat; one after 15 seconds or more doesn't.
 */
const crashRepeatWindowMs = 15_000;
const consoleLabels: Partial<Record<string, string>> = { error: 'ERROR', warning: 'WARN' };

/**
 * Zero lies so far back that the first crash is not taken for a repeat.
 */
let lastRendererCrashAt = 0;

export function createMainWindow(): void {
  const size = { width: 1600, height: 1000, minWidth: 1200, minHeight: 800 };
  const window = createPageWindow(
    { ...size, title: 'Kelvra Studio', backgroundColor: '#1a1a2e' },
    false,
  );
  setMainWindow(window);
  window.once('ready-to-show', () => {
    // The function is passed, not its result, so the window can be looked up later, when another
    // may have taken its place.
    if (process.env.KELVRA_MCP === '1') void startMcpBridge(getMainWindow);
  });
  if (isDevelopmentRun() || process.env.KELVRA_DEBUG_CONSOLE === '1') logConsoleOf(window);
  window.on('close', (event) => guardWindowClose(event, window));
  // A reloaded page starts anew, and what the one before it was asked stays unanswered.
  window.webContents.on('did-navigate', forgetPageGuard);
  window.webContents.on('render-process-gone', (_event, { reason }) => {
    recoverPage(window, reason).catch((error: unknown) =>
      console.error('[Main] The page could not be recovered:', error),
    );
  });
  window.on('closed', () => {
    // At once: another window may open while the server is still stopping.
    forgetMainWindow(window);
    resetCloseGuard();
    void stopLivePreview(' (window closed)');
    // It shows nothing without the editor, yet would keep the program running unseen.
    if (process.platform !== 'darwin') closePreviewWindow();
  });
  const isEngineTest = isDevelopmentRun() && process.env.KELVRA_NATIVE_TEST === '1';
  loadPage(window, isEngineTest ? 'view=native' : process.env.KELVRA_PAGE);
  if (isDevelopmentRun()) window.webContents.openDevTools();
}

export function bringMainWindowForward(): void {
  const window = getMainWindow();
  // A second start can arrive before the first window exists; then there is nothing to bring
  // forward.
  if (!window) return;
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
}

function logConsoleOf(window: BrowserWindow): void {
  window.webContents.on('console-message', ({ level, message, sourceId, lineNumber }) => {
    // Levels without a label of their own, such as "info", are printed as LOG.
    const label = consoleLabels[level] ?? 'LOG';
    console.log(`[renderer:${label}] ${message}  (${sourceId}:${lineNumber})`);
  });
}

async function recoverPage(window: BrowserWindow, reason: string): Promise<void> {
  // Comes before the early return, because the old page is gone whatever the reason was.
  forgetPageGuard();
  // An orderly exit or a kill from outside is not treated as a crash, so the page isn't reloaded.
  if (reason === 'clean-exit' || reason === 'killed' || window.isDestroyed()) return;
  const now = Date.now();
  const isRepeat = now - lastRendererCrashAt < crashRepeatWindowMs;
  // Stored before the message is shown, so the interval runs from crash to crash, however long the
  // message stays open. With crashes at 0, 10 and 20 seconds, the second and third are both
  // repeats.
  lastRendererCrashAt = now;
  console.error(`[Main] renderer gone (reason=${reason}); recovering by reload`);
  // The reload waits until the message is dismissed, so a page that keeps crashing doesn't restart
  // in a loop by itself.
  if (isRepeat) await explainCrash(window);
  // The window may have been closed while the message was open, and a destroyed window can't be
  // used any more.
  if (!window.isDestroyed()) window.webContents.reload();
}

async function explainCrash(window: BrowserWindow): Promise<void> {
  const box = dialog.showMessageBox(window, {
    type: 'error',
    message: 'The preview engine crashed',
    detail:
      'A filter is overloading the preview — usually too many heavy or animated shader passes stacked together. Studio will reopen; your work was autosaved and can be recovered, but reduce the heavy effects before starting its preview again.',
    buttons: ['Reopen Studio'],
    defaultId: 0,
  });
  // A message that can't be shown is logged here, so the reload still follows.
  await box.catch((error: unknown) =>
    console.error('[Main] The crash message could not be shown:', error),
  );
}
