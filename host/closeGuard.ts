/*
 * Holds back a close or quit until unsaved work is dealt with. The page is asked whether it has
 * changes; if so, a dialog offers to save, discard or cancel, and a save goes back to the page to
 * be carried out. The outcome either repeats the close or quit with the guard open, or calls it
 * off. Module state links these steps across events: one flag admits a single guard at a time,
 * another remembers that a quit is wanted.
 */
import { app, type BrowserWindow, dialog } from 'electron';
import type { CloseGuardAnswer, CloseGuardRequest } from '../bridge/hostRecords';
import { onMessage, sendTo } from './ipc';
import { getMainWindow } from './windows';

const closeGuardQueryTimeoutMs = 4000;
const dialogButtons = ['Save…', "Don't Save", 'Cancel'];
/**
 * The dialog answers with a button's position, so these must match the order above; the skipped 1
 * is Don't Save.
 */
const [save, , cancel] = [0, 1, 2];

let closeGuardInstalled = false;
let mirroredDirty = false;
/** The guard has let the pending close or quit through. */
let closeAllowed = false;
let closeGuardRunning = false;
/** The pending close is part of quitting the program. */
let quitRequested = false;
let closeGuardRequestCounter = 0;
/**
 * Keyed by request id. An entry goes as soon as its request is settled, so late or repeated
 * replies have no effect.
 */
const pendingCloseGuardReplies = new Map<number, (answer: CloseGuardAnswer | null) => void>();

export function registerCloseGuard(): void {
  onMessage('window:closeGuardReady', (event, installed) => {
    if (isMainPage(event.sender)) closeGuardInstalled = installed;
  });
  onMessage('window:setDirty', (event, dirty) => {
    if (!isMainPage(event.sender)) return;
    mirroredDirty = dirty;
    if (process.platform === 'darwin') getMainWindow()?.setDocumentEdited(dirty);
  });
  onMessage('window:closeGuardReply', (_event, requestId, answer) => {
    pendingCloseGuardReplies.get(requestId)?.(answer ?? null);
  });
}

/** Holds a request to close the main window until its author has decided. */
export function guardWindowClose(event: Preventable, window: BrowserWindow): void {
  // Lets through the close event that proceedWithClose itself causes; without this the guard would
  // ask again.
  if (closeAllowed) return;
  event.preventDefault();
  if (window.isDestroyed()) closeAllowed = true;
  else if (closeGuardRunning) window.focus();
  else void runCloseGuard(window);
}

export function guardQuit(event: Preventable): void {
  // Set before the checks, so that a quit during a running guard turns the pending close into a
  // quit.
  quitRequested = true;
  const window = getMainWindow();
  if (closeAllowed || !window) return;
  event.preventDefault();
  if (closeGuardRunning) window.focus();
  else void runCloseGuard(window);
}

/** The page has ended, or another took its place: nobody is left to answer, and what it mirrored is void. */
export function forgetPageGuard(): void {
  closeGuardInstalled = false;
  mirroredDirty = false;
  // The waiting query resumes with null after this function has ended and reads the cleared flag,
  // so the close goes ahead. A waiting save gets null too, which keeps the window open.
  resolvePendingCloseGuards();
}

/** The window has closed: the next one is guarded afresh. */
export function resetCloseGuard(): void {
  closeAllowed = false;
  forgetPageGuard();
}

interface Preventable {
  preventDefault(): void;
}

async function runCloseGuard(window: BrowserWindow): Promise<void> {
  closeGuardRunning = true;
  try {
    if (await mayClose(window)) proceedWithClose(window);
    else abortClose(window);
  } catch (error) {
    console.error('[Main] Close guard failed; closing anyway:', error);
    proceedWithClose(window);
  } finally {
    closeGuardRunning = false;
  }
}

async function mayClose(window: BrowserWindow): Promise<boolean> {
  const answer = await requestCloseGuard(window, 'query', closeGuardQueryTimeoutMs);
  // An answer outweighs the mirrored flag: { dirty: false } closes even if the flag is true. The
  // flag decides only when the answer is null.
  const isDirty = answer ? 'dirty' in answer && answer.dirty === true : mirroredDirty;
  if (!isDirty) return true;
  const name = (answer && 'name' in answer && answer.name) || 'this project';
  const { response } = await dialog.showMessageBox(window, {
    type: 'warning',
    buttons: dialogButtons,
    defaultId: save,
    cancelId: cancel,
    noLink: true,
    title: 'Unsaved Changes',
    message: `Do you want to save the changes you made to ${name}?`,
    detail: "Your changes will be lost if you don't save them.",
  });
  if (response === cancel) return false;
  if (response !== save) return true;
  // No time limit here, so saving may take as long as it needs. Anything but a confirmed save
  // keeps the window open.
  const outcome = await requestCloseGuard(window, 'save');
  return outcome !== null && 'saved' in outcome && outcome.saved === true;
}

/** Asks the page; gives null when it has no guard, ends, or stays silent past the time limit. */
function requestCloseGuard(
  window: BrowserWindow,
  action: CloseGuardRequest['action'],
  timeoutMs?: number,
): Promise<CloseGuardAnswer | null> {
  if (!closeGuardInstalled || window.isDestroyed() || window.webContents.isDestroyed()) {
    return Promise.resolve(null);
  }
  closeGuardRequestCounter += 1;
  const requestId = closeGuardRequestCounter;
  return new Promise((resolve) => {
    const finish = (answer: CloseGuardAnswer | null) => {
      clearTimeout(timer);
      pendingCloseGuardReplies.delete(requestId);
      resolve(answer);
    };
    const giveUp = () => {
      console.warn(`[Main] Close guard '${action}' went unanswered; using the mirrored state`);
      finish(null);
    };
    const timer = timeoutMs === undefined ? undefined : setTimeout(giveUp, timeoutMs);
    // Stored before the question goes out, so that the reply finds its entry.
    pendingCloseGuardReplies.set(requestId, finish);
    sendTo(window.webContents, 'window:closeGuard', { requestId, action });
  });
}

function proceedWithClose(window: BrowserWindow): void {
  // Must come before quit or close, since both lead back into the guards above.
  closeAllowed = true;
  if (quitRequested) app.quit();
  else if (!window.isDestroyed()) window.close();
}

function abortClose(window: BrowserWindow): void {
  closeAllowed = false;
  // Otherwise a later plain close would quit the whole program.
  quitRequested = false;
  if (!window.isDestroyed()) window.focus();
}

function resolvePendingCloseGuards(): void {
  // Walks over a copy, as each call removes its own entry from the map.
  for (const resolve of [...pendingCloseGuardReplies.values()]) resolve(null);
}

function isMainPage(sender: unknown): boolean {
  return sender === getMainWindow()?.webContents;
}
