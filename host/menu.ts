/*
 * Builds the application menu from a template and installs it. The template depends on two facts,
 * whether the system is macOS and whether the program is packaged, and both are read when the menu
 * is built. Items made by toPage send a channel message to a page when clicked, while items with a
 * role are carried out by Electron. The separator, the preferences item and the update item are
 * shared constants, placed in different menus according to the platform.
 */
import { app, BrowserWindow, Menu, type MenuItemConstructorOptions } from 'electron';
import type { EventChannel, EventChannels } from '../bridge/channels';
import { sendTo } from './ipc';
import { getMainPage } from './windows';

type Item = MenuItemConstructorOptions;
/**
 * Narrows the channels to those that begin with "menu:", so the compiler refuses any other channel
 * in toPage.
 */
type MenuChannel = Extract<EventChannel, `menu:${string}`>;

const separator: Item = { type: 'separator' };

const toPage = (channel: MenuChannel, label: string, accelerator?: string): Item => ({
  label,
  accelerator,
  click: () => {
    // On macOS the menu stays usable while no window has the focus; the message then goes to the
    // main page.
    const page = BrowserWindow.getFocusedWindow()?.webContents ?? getMainPage();
    sendTo<keyof EventChannels & MenuChannel>(page, channel);
  },
});

const preferences: Item = {
  label: 'Preferences…',
  accelerator: 'CmdOrCtrl+,',
  click: () => sendTo(BrowserWindow.getFocusedWindow()?.webContents, 'menu:preferences'),
};
const checkForUpdates = toPage('menu:checkUpdates', 'Check for Updates…');

/**
 * Reloading takes Alt as well, because the View menu gives plain CmdOrCtrl+R to Refresh Preview.
 */
const developmentItems: readonly Item[] = [
  separator,
  {
    label: 'Reload Window (dev)',
    accelerator: 'CmdOrCtrl+Alt+R',
    click: () => BrowserWindow.getFocusedWindow()?.webContents.reload(),
  },
  {
    label: 'Force Reload Window (dev)',
    accelerator: 'CmdOrCtrl+Alt+Shift+R',
    click: () => BrowserWindow.getFocusedWindow()?.webContents.reloadIgnoringCache(),
  },
  { role: 'toggleDevTools' },
];

/** The program's own items only send a message: every action of the editor lives in its page. */
function menuTemplate(isMac: boolean, isInstalled: boolean): Item[] {
  // Used on macOS alone, where the first menu belongs to the program itself. Elsewhere Preferences
  // and Quit go under File, and the update check under Help.
  const applicationMenu: Item = {
    label: app.name,
    submenu: [
      { role: 'about' },
      checkForUpdates,
      separator,
      preferences,
      separator,
      { role: 'services' },
      separator,
      { role: 'hide' },
      { role: 'hideOthers' },
      { role: 'unhide' },
      separator,
      { role: 'quit' },
    ],
  };
  return [
    ...(isMac ? [applicationMenu] : []),
    {
      label: 'File',
      submenu: isMac ? [{ role: 'close' }] : [preferences, separator, { role: 'quit' }],
    },
    {
      label: 'Edit',
      submenu: [
        toPage('menu:undo', 'Undo', 'CmdOrCtrl+Z'),
        toPage('menu:redo', 'Redo', isMac ? 'Shift+CmdOrCtrl+Z' : 'CmdOrCtrl+Y'),
        separator,
        { role: 'cut' },
        { role: 'copy' },
        { role: 'paste' },
        ...(isMac ? [{ role: 'pasteAndMatchStyle' } as const] : []),
        { role: 'delete' },
        { role: 'selectAll' },
      ],
    },
    {
      label: 'View',
      submenu: [
        toPage('menu:refreshPreview', 'Refresh Preview', 'CmdOrCtrl+R'),
        ...(isInstalled ? [] : developmentItems),
        separator,
        { role: 'resetZoom' },
        { role: 'zoomIn' },
        { role: 'zoomOut' },
        separator,
        { role: 'togglefullscreen' },
      ],
    },
    { role: 'windowMenu' },
    {
      label: 'Help',
      role: 'help',
      submenu: [...(isMac ? [] : [checkForUpdates]), { role: 'about' }],
    },
  ];
}

export function buildApplicationMenu(): void {
  const template = menuTemplate(process.platform === 'darwin', app.isPackaged);
  Menu.setApplicationMenu(Menu.buildFromTemplate(template));
}
