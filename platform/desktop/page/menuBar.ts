/*
 * Tells the host which menu item was picked, by key or in a dialog. Each keydown is caught first
 * at the window, which queues runAccelerator to match it against the columns last given to
 * installMenu, and keepFromBrowser for the case that the page stops the event on its way. For a
 * match, keysOf spells the pressed keys and normal the menu's accelerator in one common form. F10
 * shows the same columns as buttons.
 */
import type { MenuColumn, MenuRow } from '../linkMessages';
import { element, openFrame } from './dialogFrame';
import { platform, post } from './link';

type Command = Exclude<MenuRow, 'separator'>;

let columns: readonly MenuColumn[] = [];
const isMac = platform === 'darwin';

/** Browser commands that a window of a program doesn't have, by accelerator. */
const browserCommands = new Set(
  [
    ...['D', 'E', 'F', 'G', 'H', 'J', 'K', 'L', 'N', 'O', 'P', 'R', 'S', 'T', 'U', 'W'],
    ...['Shift+R', 'Shift+N', 'Shift+T', 'Shift+O', 'Shift+B', 'Shift+P', 'Shift+Delete'],
  ].map((key) => `Mod+${key}`),
)
  .add('F5')
  .add('Mod+F5')
  .add('F1')
  .add('F3')
  .add('F7');

export function installMenu(menus: readonly MenuColumn[]): void {
  columns = menus;
}

window.addEventListener(
  'keydown',
  (event) => {
    // Added during the event, so it runs after every listener of the page: the page goes first.
    window.addEventListener('keydown', runAccelerator, { once: true });
    // Stopping an event still lets later listeners on the same target run, so the one added here
    // sees a stop made there, of which the window's own listener would hear nothing.
    for (const target of event.composedPath()) {
      target.addEventListener('keydown', keepFromBrowser, { once: true });
    }
  },
  { capture: true },
);

function runAccelerator(event: KeyboardEvent): void {
  if (event.defaultPrevented) return;
  const pressed = keysOf(event);
  if (pressed === 'F10') openMenu();
  const commands = columns.flatMap(({ items }) => items).filter((row) => row !== 'separator');
  const command = commands.find((row) => row.accelerator && normal(row.accelerator) === pressed);
  // A disabled command still takes its key, so that the browser doesn't act on it instead; only an
  // enabled one is posted.
  if (command || browserCommands.has(pressed) || pressed === 'F10') event.preventDefault();
  if (command?.enabled) post({ kind: 'menu', item: command.item });
}

/** A dialog, list or field may keep a key from the window, but the browser would still act on it. */
function keepFromBrowser(event: Event): void {
  if (event.cancelBubble && browserCommands.has(keysOf(event as KeyboardEvent))) {
    event.preventDefault();
  }
}

/**
 * Modifiers come in the fixed order Mod, Alt, Shift, as in browserCommands and normal, since the
 * results are compared as plain strings. Off macOS, Ctrl+Shift+f gives "Mod+Shift+F".
 */
function keysOf(event: KeyboardEvent): string {
  const modifiers = [
    (isMac ? event.metaKey : event.ctrlKey) && 'Mod',
    event.altKey && 'Alt',
    event.shiftKey && 'Shift',
  ].filter(Boolean);
  const key = event.key.length === 1 ? event.key.toUpperCase() : event.key;
  return [...modifiers, key].join('+');
}

/**
 * The menu may name modifiers in any order: "Shift+CmdOrCtrl+Z" becomes "Mod+Shift+Z".
 */
function normal(accelerator: string): string {
  const parts = accelerator.replace(/CmdOrCtrl|CommandOrControl/i, 'Mod').split('+');
  const modifiers = ['Mod', 'Alt', 'Shift'].filter((modifier) => parts.includes(modifier));
  return [...modifiers, parts.at(-1)].join('+');
}

function openMenu(): void {
  const { dialog, close } = openFrame('menu');
  const button = (row: Command) =>
    element(
      'button',
      {
        disabled: !row.enabled,
        onclick: () => {
          close();
          post({ kind: 'menu', item: row.item });
        },
      },
      row.label,
      element('span', { textContent: row.accelerator?.replace('CmdOrCtrl', 'Ctrl') ?? '' }),
    );
  dialog.setAttribute('aria-label', 'Menu');
  dialog.append(
    ...columns.map(({ label, items }) =>
      element(
        'section',
        {},
        element('h1', { textContent: label }),
        ...items.map((row) => (row === 'separator' ? element('hr') : button(row))),
      ),
    ),
  );
  dialog.addEventListener('cancel', close);
  dialog.addEventListener('click', (event) => {
    // A click on a button or heading has that element as its target, so only one on the dialog
    // itself closes the menu.
    if (event.target === dialog) close();
  });
}
