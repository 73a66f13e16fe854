/*
 * Starts the desktop program and sets the order in which its parts come up. Only the process that
 * gets the single-instance lock goes on to `startProgram`, which registers what can be set up
 * before Electron is ready. `openProgram` then does the rest and creates the main window last of
 * all, so the handlers exist before the page can call them.
 */
import { app, BrowserWindow } from 'electron';
import { registerAuthHandlers, registerStudioFilterHandlers } from './account/register';
import { registerAiHandlers } from './ai/register';
import { appIcon } from './appIcon';
import { setMcpControlBridge, stopLivePreview, stopMcpBridge } from './backgroundServers';
import { guardQuit, registerCloseGuard } from './closeGuard';
import { registerExportHandlers } from './export/register';
import { registerFbxHandlers } from './fbx/register';
import { registerFileHandlers, tidyAfterCrash } from './files/register';
import { registerLivePreviewHandlers } from './live-preview/register';
import { bringMainWindowForward, createMainWindow } from './mainWindow';
import { ControlBridge } from './mcp/controlBridge';
import { buildApplicationMenu } from './menu';
import { keepOwnBuild } from './ownBuild';
import { limitPermissions } from './permissions';
import { registerPreviewWindow } from './previewWindow';
import { declarePageScheme, serveShippedFiles } from './shippedFiles';
import { answerUnfilledChannels } from './unfilledChannels';
import { registerUpdateHandlers, startAutoUpdater } from './updates/register';
import { registerVideoHandlers } from './video/register';

const applicationId = 'com.kelvra.studio';

// When the lock is taken, Electron raises `second-instance` in the process that holds it, and that
// one shows its window.
if (!app.requestSingleInstanceLock()) {
  console.log('The editor already runs: its window comes forward.');
  app.quit();
} else if (process.argv.includes('--only-if-open')) {
  // Reached only with the lock in hand, so no editor was open. The exit code 1 tells the caller
  // so, and `app.exit` skips the quit events.
  app.exit(1);
} else {
  startProgram();
}

function startProgram(): void {
  app.on('second-instance', bringMainWindowForward);
  // `npm start` runs the console service itself: the editor would be left without one.
  process.once('disconnect', () => app.exit());
  declarePageScheme();
  registerPreviewWindow();
  registerCloseGuard();
  registerFileHandlers();
  registerVideoHandlers();
  registerExportHandlers();
  registerFbxHandlers();
  registerLivePreviewHandlers();
  setMcpControlBridge(new ControlBridge());
  app.on('before-quit', guardQuit);
  // Electron doesn't wait for this promise. What must happen for sure has to run before the first
  // pause, as the removal of the handshake file in `ControlBridge.stop` does.
  app.on('will-quit', () => {
    void stopMcpBridge().then(() => stopLivePreview());
  });
  // On macOS a program stays open without windows; the `activate` handler in `openProgram` makes a
  // new one.
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit();
  });
  // A failure in any awaited or direct step of `openProgram` ends the process with code 1 instead
  // of leaving it running without a window.
  app
    .whenReady()
    .then(openProgram)
    .catch((error: unknown) => {
      console.error('[Main] The program could not start:', error);
      app.exit(1);
    });
}

async function openProgram(): Promise<void> {
  keepOwnBuild();
  // This and the next step are awaited, so no window appears before both are done.
  await identifyProgram();
  await tidyAfterCrash();
  serveShippedFiles();
  limitPermissions();
  registerAuthHandlers();
  registerStudioFilterHandlers();
  registerAiHandlers();
  registerUpdateHandlers();
  answerUnfilledChannels();
  buildApplicationMenu();
  createMainWindow();
  // Not awaited, so opening the program doesn't depend on how long the updater takes.
  void startAutoUpdater();
  // Attached after the first window exists, so an activation during the launch can't create a
  // second one.
  app.on('activate', () => {
    if (BrowserWindow.getAllWindows().length === 0) createMainWindow();
  });
}

async function identifyProgram(): Promise<void> {
  if (process.platform === 'darwin') {
    app.setActivationPolicy('regular');
    await app.dock?.show();
    if (appIcon) app.dock?.setIcon(appIcon);
  } else if (process.platform === 'win32' && !('PORTABLE_EXECUTABLE_FILE' in process.env)) {
    // Windows groups taskbar buttons and notifications by this identifier. A run with
    // `PORTABLE_EXECUTABLE_FILE` in its environment goes without it.
    app.setAppUserModelId(applicationId);
  }
}
