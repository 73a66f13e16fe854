/*
 * Keeps the application menu as two matching lists: the columns that are sent to the pages, and
 * the actions, which stay in the host. Setting a menu fills both from the template and sends the
 * columns to the open windows; a window whose link opens later gets them then. A page answers with
 * an item's number, which is the index of its action, and the action runs for that window. Scripts
 * find the item by its label instead.
 */
import type * as Electron from 'electron';
import { app } from './app';
import { BrowserWindow, windowEvents } from './browserWindow';
import { dialog } from './dialog';
import type { MenuColumn, MenuRow, PageMessage } from './linkMessages';
import { onScript } from './script';
import { programName, programVersion } from './systemFolders';

type Template = Electron.MenuItemConstructorOptions;
type Action = (window: BrowserWindow | undefined) => unknown;

interface Role {
  readonly label: string;
  readonly accelerator?: string;
  readonly run: Action;
}

/** Runs an editing command in the page's focused field, as the system's menu would. */
const edit =
  (command: string): Action =>
  (window) =>
    window?.webContents.command('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      commands: [command],
    });

/**
 * `next` is code, not a value: the page works it out with `style` being that of its root element.
 * An unset zoom counts as 1, so zooming in twice gives 1.1 and then about 1.21. The outer braces
 * keep `style` local, so the expression can be run again without declaring it twice.
 */
const zoom =
  (next: string): Action =>
  (window) =>
    window?.webContents.command('Runtime.evaluate', {
      expression: `{ const { style } = document.documentElement; style.zoom = ${next}; }`,
    });

/**
 * The keys are in lower case because `menuRow` looks roles up that way. An item whose role isn't
 * listed here gets a row only if it has its own `click`.
 */
const roles: Readonly<Record<string, Role>> = {
  about: {
    label: 'About',
    run: (window) =>
      window &&
      dialog.showMessageBox(window as unknown as Electron.BrowserWindow, {
        message: programName,
        detail: `Version ${programVersion}`,
      }),
  },
  quit: { label: 'Quit', accelerator: 'CmdOrCtrl+Q', run: () => app.quit() },
  close: { label: 'Close Window', accelerator: 'CmdOrCtrl+W', run: (window) => window?.close() },
  minimize: { label: 'Minimise', run: (window) => window?.minimize() },
  cut: { label: 'Cut', run: edit('cut') },
  copy: { label: 'Copy', run: edit('copy') },
  paste: { label: 'Paste', run: edit('paste') },
  pasteandmatchstyle: { label: 'Paste and Match Style', run: edit('paste') },
  delete: { label: 'Delete', run: edit('delete') },
  selectall: { label: 'Select All', run: edit('selectAll') },
  resetzoom: { label: 'Actual Size', run: zoom('1') },
  zoomin: { label: 'Zoom In', run: zoom('(Number(style.zoom) || 1) * 1.1') },
  zoomout: { label: 'Zoom Out', run: zoom('(Number(style.zoom) || 1) / 1.1') },
  togglefullscreen: {
    label: 'Toggle Full Screen',
    accelerator: 'F11',
    run: (window) => window?.toggleFullScreen(),
  },
};

/**
 * Roles that stand for a whole column; its label and items come from here instead of from the
 * template.
 */
const roleMenus: Readonly<Record<string, Template>> = {
  windowmenu: { label: 'Window', submenu: [{ role: 'minimize' }, { role: 'close' }] },
};

/**
 * These two belong together: a row's `item` is an index into `actions`, so a new menu has to
 * replace both.
 */
let columns: MenuColumn[] = [];
let actions: Action[] = [];

export const Menu = {
  buildFromTemplate: (template: readonly Template[]) => ({ template }),

  setApplicationMenu(menu: { readonly template: readonly Template[] } | null): void {
    // Must be emptied before the rows are made, as `menuRow` numbers them by the length of
    // `actions`.
    actions = [];
    columns = (menu?.template ?? []).map((column) => {
      const { label = '', submenu } = roleMenus[column.role?.toLowerCase() ?? ''] ?? column;
      // Only an array of templates is read; any other submenu leaves the column without items.
      return { label, items: Array.isArray(submenu) ? submenu.flatMap(menuRow) : [] };
    });
    for (const window of BrowserWindow.getAllWindows()) sendMenu(window);
  },
};

/** Standard commands that a browser window has no counterpart for are left out. */
function menuRow(item: Template): MenuRow[] {
  if (item.type === 'separator') return ['separator'];
  const role = roles[item.role?.toLowerCase() ?? ''];
  const click = item.click as
    | ((item: unknown, window: unknown, event: unknown) => void)
    | undefined;
  // An item's own `click` goes before its role. It gets the template item, the window and an empty
  // object as the event.
  const run: Action | undefined = click ? (window) => click(item, window, {}) : role?.run;
  if (!run) return [];
  // Only items that do something take a number, so the numbers have no gaps: Cut, a separator and
  // Copy at the start of a menu give 0, none and 1.
  actions.push(run);
  return [
    {
      item: actions.length - 1,
      label: item.label ?? role?.label ?? '',
      accelerator: item.accelerator ?? role?.accelerator,
      enabled: item.enabled ?? true,
    },
  ];
}

function sendMenu(window: BrowserWindow): void {
  window.webContents.post({ kind: 'menu', menus: columns });
}

windowEvents.on('opened', (window: BrowserWindow) => {
  window.webContents.on('link-opened', () => sendMenu(window));
  window.webContents.on('window-message', (message: PageMessage) => {
    // A number without an action, such as one from an earlier, longer menu, is ignored.
    if (message.kind === 'menu') actions[message.item]?.(window);
  });
});

onScript('menu', (message) => {
  if (message.kind !== 'menu') return;
  // All columns are searched as one list and the label must match exactly; of several equal labels
  // the first wins.
  const rows = columns.flatMap((column) => column.items).filter((row) => row !== 'separator');
  const row = rows.find(({ label }) => label === message.label);
  // Without a focused window the action gets undefined, and roles such as `close` then do nothing.
  if (row) actions[row.item]?.(BrowserWindow.getFocusedWindow() ?? undefined);
  else console.error(`[desktop] the menu has no item "${message.label}"`);
});
