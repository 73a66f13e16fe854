/*
 * Lets a window's page draw the dialogs and send back the answer. The methods that ask something
 * first try scriptedAnswer; without a result there, they turn their options into a request for
 * ask, which posts it to the page and waits for an answer with the same id. Meanwhile ask also
 * serves the folder listings that the page wants. The open and save choosers share lastFolder, so
 * one can start where the other ended.
 */
import { mkdir, readdir, stat } from 'node:fs/promises';
import { basename, dirname, isAbsolute, join, resolve } from 'node:path';
import type * as Electron from 'electron';
import { BrowserWindow } from './browserWindow';
import type { DialogAnswer, DialogRequest, FolderListing, PageMessage } from './linkMessages';
import { scriptedAnswer } from './script';
import { systemFolder } from './systemFolders';

/** Dialogs are drawn over a window's page, since the browser can't show the system's own for us. */
export const dialog = {
  async showMessageBox(
    ...args: WindowAnd<Electron.MessageBoxOptions>
  ): Promise<Electron.MessageBoxReturnValue> {
    const [window, options] = splitArguments(args);
    const scripted = scriptedAnswer('showMessageBox', options);
    if (scripted) return scripted.result as Electron.MessageBoxReturnValue;
    const buttons = options.buttons?.length ? options.buttons : ['OK'];
    const cancelId = options.cancelId ?? 0;
    const response = await ask(window, {
      type: 'message',
      title: options.title ?? '',
      message: options.message,
      detail: options.detail ?? '',
      buttons,
      defaultId: options.defaultId ?? 0,
      cancelId,
    });
    // A dialog that goes away unanswered counts as its cancel button, which is the first button
    // when the options name none.
    return { response: typeof response === 'number' ? response : cancelId, checkboxChecked: false };
  },

  async showOpenDialog(
    ...args: WindowAnd<Electron.OpenDialogOptions>
  ): Promise<Electron.OpenDialogReturnValue> {
    const [window, options] = splitArguments(args);
    const scripted = scriptedAnswer('showOpenDialog', options);
    if (scripted) return scripted.result as Electron.OpenDialogReturnValue;
    const directories = options.properties?.includes('openDirectory') ?? false;
    const filePaths = await ask(window, {
      type: 'open',
      title: options.title ?? (directories ? 'Choose a folder' : 'Open'),
      button: options.buttonLabel ?? 'Open',
      folder: options.defaultPath ?? lastFolder,
      name: '',
      directories,
      several: options.properties?.includes('multiSelections') ?? false,
      extensions: endings(options.filters),
    });
    // A vanished window gives null, which ends as an empty choice and so as canceled.
    const chosen = Array.isArray(filePaths) ? [...filePaths] : [];
    if (chosen[0]) lastFolder = directories ? chosen[0] : dirname(chosen[0]);
    return { canceled: chosen.length === 0, filePaths: chosen };
  },

  async showSaveDialog(
    ...args: WindowAnd<Electron.SaveDialogOptions>
  ): Promise<Electron.SaveDialogReturnValue> {
    const [window, options] = splitArguments(args);
    const scripted = scriptedAnswer('showSaveDialog', options);
    if (scripted) return scripted.result as Electron.SaveDialogReturnValue;
    // An absolute proposal such as `/a/b.txt` opens folder `/a` with the name `b.txt`; a bare
    // `b.txt` keeps the last folder.
    const proposed = options.defaultPath ?? '';
    const extensions = endings(options.filters);
    const answer = await ask(window, {
      type: 'save',
      title: options.title ?? 'Save as',
      button: options.buttonLabel ?? 'Save',
      folder: isAbsolute(proposed) ? dirname(proposed) : lastFolder,
      name: basename(proposed),
      directories: false,
      several: false,
      extensions,
    });
    const chosen = Array.isArray(answer) ? answer[0] : undefined;
    if (!chosen) return { canceled: true, filePath: '' };
    // The ending is added before mayReplace looks, so that the question is about the very path
    // that is returned.
    const filePath = withEnding(chosen, extensions);
    lastFolder = dirname(filePath);
    if (!(await mayReplace(window, filePath))) {
      // Refusing to replace brings the chooser back with the same path proposed, until the author
      // takes another name, agrees or cancels.
      const again = { ...options, defaultPath: filePath };
      // splitArguments goes by the number of arguments, so a missing window must be left out and
      // not passed as undefined.
      return window
        ? dialog.showSaveDialog(window as unknown as Electron.BaseWindow, again)
        : dialog.showSaveDialog(again);
    }
    return { canceled: false, filePath };
  },

  showErrorBox(title: string, content: string): void {
    console.error(`${title}: ${content}`);
  },
};

/** Where an author's files are, as far as this run knows. */
let lastFolder = systemFolder('home');

type WindowAnd<Options> = [Electron.BaseWindow, Options] | [Options];

function splitArguments<Options>(args: WindowAnd<Options>): [BrowserWindow | undefined, Options] {
  if (args.length === 2) return [args[0] as unknown as BrowserWindow, args[1]];
  // Without a window given, the focused one is used, or else the one that has been open longest,
  // as the set keeps the order of creation.
  return [BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0], args[0]];
}

let lastId = 0;
/** How long a page may take to show a dialog before it counts as hanging. */
const showLimitMs = 5000;
/** How long it may take once no script holds it up: a slow machine must not cost its unsaved work. */
const replaceLimitMs = 30_000;

/** Gives null when the window or its page goes away before the author has answered. */
async function ask(
  window: BrowserWindow | undefined,
  request: DialogRequest,
): Promise<DialogAnswer | null> {
  if (!window || window.isDestroyed()) throw new Error('There is no window to show a dialog on.');
  const page = window.webContents;
  await page.showBlankPage();
  // The number tells answers to this dialog from late ones to an earlier dialog.
  lastId += 1;
  const id = lastId;
  return new Promise((resolveAnswer) => {
    // replace calls this again with the same id, so the listener below serves the new page
    // unchanged.
    const show = () => page.post({ kind: 'dialog', id, dialog: request });
    /** First ends what holds the page up: it may be able to go on, and to save. */
    const free = async () => {
      await page.interrupt();
      // Stored in the same variable as the first limit, so that a `shown` message or finish can
      // stop this one too.
      limit = setTimeout(() => void replace(), replaceLimitMs);
    };
    const replace = async () => {
      // Replacing the page closes its link, which must not count as the author's cancelling. The
      // listener is therefore off until the new page is there.
      page.off('link-closed', cancel);
      await page.showBlankPage(true);
      page.once('link-closed', cancel);
      show();
    };
    // Works in two stages: after 5 seconds without `shown` the page is interrupted, and if another
    // 30 pass after that, it is replaced.
    let limit = setTimeout(() => void free(), showLimitMs);
    const finish = (answer: DialogAnswer | null) => {
      clearTimeout(limit);
      page.off('window-message', listen);
      page.off('link-closed', cancel);
      resolveAnswer(answer);
    };
    const cancel = () => finish(null);
    const listen = (message: PageMessage) => {
      // Only the showing is limited. Once the dialog is visible, the author may take any time to
      // answer.
      if (message.kind === 'shown' && message.id === id) clearTimeout(limit);
      if (message.kind === 'answer' && message.id === id) finish(message.answer);
      // A listing is no answer: the dialog stays open, and the author can go through many folders
      // before choosing.
      if (message.kind === 'list') {
        listFolder(message.folder, message.create).then(
          (listing) => page.post({ kind: 'listing', listing }),
          (error: unknown) => console.error('[desktop] no folder to show:', error),
        );
      }
    };
    page.on('window-message', listen);
    page.once('link-closed', cancel);
    show();
  });
}

async function mayReplace(window: BrowserWindow | undefined, path: string): Promise<boolean> {
  const exists = await stat(path).then(
    () => true,
    () => false,
  );
  if (!exists) return true;
  const answer = await ask(window, {
    type: 'message',
    title: 'Save as',
    message: `${basename(path)} already exists. Do you want to replace it?`,
    detail: '',
    buttons: ['Replace', 'Cancel'],
    defaultId: 1,
    cancelId: 1,
  });
  // Only index 0, `Replace`, permits it. `Cancel` gives 1 and a vanished window null, and both
  // keep the file.
  return answer === 0;
}

function endings(filters: readonly Electron.FileFilter[] | undefined): string[] {
  const all = (filters ?? []).flatMap((filter) => filter.extensions);
  // One `*` among the filters lifts the restriction altogether, so withEnding adds nothing.
  // Otherwise `PNG` and `jpg` give `png` and `jpg`, the lower case that withEnding compares with.
  return all.includes('*') ? [] : all.map((extension) => extension.toLowerCase());
}

function withEnding(path: string, extensions: readonly string[]): string {
  // With `png` and `jpg` allowed, `a.JPG` stays as it is and `a.txt` becomes `a.txt.png`: the
  // first ending is the default.
  const hasEnding = extensions.some((ending) => path.toLowerCase().endsWith(`.${ending}`));
  return extensions[0] && !hasEnding ? `${path}.${extensions[0]}` : path;
}

/** What the file chooser shows; a folder that can't be read gives the home folder. */
async function listFolder(wanted: string, create: boolean): Promise<FolderListing> {
  // An absolute path is taken as it is; a relative one starts from the home folder.
  const folder = resolve(systemFolder('home'), wanted);
  try {
    if (create) await mkdir(folder, { recursive: true });
    const found = await readdir(folder, { withFileTypes: true });
    // Names that begin with a dot are left out. readdir reports a link as a link, so stat follows
    // it to learn whether it leads to a folder; a broken one is listed as a file.
    const entries = await Promise.all(
      found
        .filter((entry) => !entry.name.startsWith('.'))
        .map(async (entry) => ({
          name: entry.name,
          isFolder: entry.isSymbolicLink()
            ? await stat(join(folder, entry.name)).then(
                (target) => target.isDirectory(),
                () => false,
              )
            : entry.isDirectory(),
        })),
    );
    // Folders come first: with `b` a folder and `a` a file the difference is 1, which puts `b`
    // ahead. Two of a kind give 0 and are ordered by name.
    entries.sort((a, b) => Number(b.isFolder) - Number(a.isFolder) || a.name.localeCompare(b.name));
    return { folder, parent: dirname(folder), entries };
  } catch (error) {
    // The home folder is the last resort; trying it again after it has failed would recurse
    // without end.
    if (folder === systemFolder('home')) throw error;
    return listFolder(systemFolder('home'), false);
  }
}
