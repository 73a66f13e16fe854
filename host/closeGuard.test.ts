/*
 * Plays the page, the window and the dialog around the close guard and checks whether a close or
 * quit goes through. A test presses close, answers the newest question as the page would, lets
 * waiting promises run, and then counts calls to close, focus and quit. Fake timers keep the
 * query's time limit under the test's control. The guard's state lives in its module, so it is set
 * up before each test and reset after it.
 */
import { app, type BrowserWindow, dialog, ipcMain } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CloseGuardRequest } from '../bridge/hostRecords';
import {
  forgetPageGuard,
  guardQuit,
  guardWindowClose,
  registerCloseGuard,
  resetCloseGuard,
} from './closeGuard';
import { pageAddress } from './pageAddress';
import { forgetMainWindow, setMainWindow } from './windows';

registerCloseGuard();

/**
 * Emptied between tests through its length, since the page's send function holds on to this same
 * array.
 */
const questions: CloseGuardRequest[] = [];
const page = {
  isDestroyed: () => false,
  send: (_channel: string, question: CloseGuardRequest) => questions.push(question),
};
const close = vi.fn();
const focus = vi.fn();
/**
 * Has just the members that the guard touches. Its webContents must be the very object that
 * fromPage sends as the sender, or the guard ignores the message.
 */
const window = {
  webContents: page,
  isDestroyed: () => false,
  setDocumentEdited: () => undefined,
  close,
  focus,
} as unknown as BrowserWindow;

const quit = vi.spyOn(app, 'quit').mockImplementation(() => undefined);
const box = vi.spyOn(dialog, 'showMessageBox');
/**
 * The numbers are button positions in the guard's dialog: 0 saves, 1 discards, 2 cancels.
 */
const [save, discard, cancel] = [0, 1, 2].map((response) => ({ response, checkboxChecked: false }));

const fromPage = (channel: string, ...args: unknown[]) =>
  ipcMain.emit(channel, { sender: page, senderFrame: { url: pageAddress() } }, ...args);
const reply = (answer: unknown) =>
  fromPage('window:closeGuardReply', questions.at(-1)?.requestId, answer);
/**
 * Moves the clock by 0 ms, which lets pending promises continue without coming nearer to the 4000
 * ms limit.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/**
 * True when the close was let through at once, false when the guard held it.
 */
async function pressClose(): Promise<boolean> {
  const preventDefault = vi.fn();
  guardWindowClose({ preventDefault }, window);
  await settle();
  return preventDefault.mock.calls.length === 0;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  box.mockReset();
  questions.length = 0;
  // The window comes first: the ready message counts only when its sender is the main window's
  // page.
  setMainWindow(window);
  fromPage('window:closeGuardReady', true);
});

afterEach(() => {
  resetCloseGuard();
  forgetMainWindow(window);
  vi.useRealTimers();
});

test('a clean project closes without a question, also when no guard is installed', async () => {
  expect(await pressClose()).toBe(false);
  reply({ dirty: false });
  await settle();
  expect(close).toHaveBeenCalledOnce();
  // The guard's own call to close would raise the event again in a real window. This second press
  // stands for it and must pass.
  expect(await pressClose()).toBe(true);

  // The reset also marks the guard as not installed, so the next close gets no answer and goes by
  // the clean mirrored flag.
  resetCloseGuard();
  await pressClose();
  expect(close).toHaveBeenCalledTimes(2);
  expect(box).not.toHaveBeenCalled();
});

test.each([
  ['saves and closes', save, { saved: true }, 1],
  ['stays open after a cancelled save', save, { saved: false }, 0],
  ['stays open when the save gets no answer', save, null, 0],
  ["closes on Don't Save", discard, undefined, 1],
  ['stays open on Cancel', cancel, undefined, 0],
])('an unsaved project %s', async (_name, choice, saveAnswer, closes) => {
  box.mockResolvedValue(choice!);
  await pressClose();
  reply({ dirty: true, name: '' });
  await settle();
  expect(box.mock.lastCall?.at(-1)).toMatchObject({
    message: 'Do you want to save the changes you made to this project?',
  });
  // Undefined stands for choices after which the page is not asked to save; null is sent as a
  // reply and counts as not saved.
  if (saveAnswer !== undefined) reply(saveAnswer);
  await settle();
  expect(close).toHaveBeenCalledTimes(closes);
  expect(focus).toHaveBeenCalledTimes(1 - closes);
});

test('a silent page leaves the decision to the flag it mirrored; its late reply is ignored', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  box.mockResolvedValue(cancel!);
  fromPage('window:setDirty', true);
  await pressClose();
  await vi.advanceTimersByTimeAsync(4000);
  // The time limit has already removed this request's entry, so the reply finds nothing to settle.
  reply({ dirty: false });
  await settle();
  expect(warn.mock.calls[0]?.[0]).toContain("Close guard 'query' went unanswered");
  expect(box).toHaveBeenCalledOnce();
  expect(close).not.toHaveBeenCalled();
});

test('a page that dies while it is asked closes, but one that dies while saving does not', async () => {
  fromPage('window:setDirty', true);
  await pressClose();
  // Clears the mirrored flag as well as ending the question, so the project counts as clean
  // despite the earlier setDirty.
  forgetPageGuard();
  await settle();
  expect(close).toHaveBeenCalledOnce();

  resetCloseGuard();
  fromPage('window:closeGuardReady', true);
  box.mockResolvedValue(save!);
  await pressClose();
  reply({ dirty: true });
  await settle();
  forgetPageGuard();
  await settle();
  expect(close).toHaveBeenCalledOnce();
});

test('a failing dialog never locks the author in', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  box.mockRejectedValue(new Error('no dialog'));
  await pressClose();
  reply({ dirty: true });
  await settle();
  expect(close).toHaveBeenCalledOnce();
});

test('a quit during the question joins it, and a cancel calls the quit off', async () => {
  let choose: (choice: typeof save) => void = () => undefined;
  box.mockImplementation(() => new Promise((resolve) => (choose = resolve as typeof choose)));
  const ask = async () => {
    await pressClose();
    reply({ dirty: true });
    await settle();
    guardQuit({ preventDefault: () => undefined });
    // With the dialog still open, the quit and this second close only focus the window, so one
    // question serves all three.
    await pressClose();
  };
  await ask();
  expect(box).toHaveBeenCalledOnce();
  choose(cancel);
  await settle();
  expect(quit).not.toHaveBeenCalled();

  await ask();
  choose(discard);
  await settle();
  expect(quit).toHaveBeenCalledOnce();
  expect(close).not.toHaveBeenCalled();
});
