import { showFileChooser } from './fileChooser';
import { onHostMessage, post } from './link';
import { installMenu } from './menuBar';
import { showMessageBox } from './messageBox';

/** What a window does beside showing its page: dialogs, the menu, and telling the host about itself. */
onHostMessage((message) => {
  if (message.kind === 'menu') installMenu(message.menus);
  if (message.kind !== 'dialog') return;
  const { id, dialog } = message;
  const shown = dialog.type === 'message' ? showMessageBox(dialog) : showFileChooser(dialog);
  post({ kind: 'shown', id });
  shown.then((answer) => post({ kind: 'answer', id, answer }));
});

function tellPlace(): void {
  const place = {
    x: window.screenX + (window.outerWidth - window.innerWidth) / 2,
    y: window.screenY + window.outerHeight - window.innerHeight,
    width: window.innerWidth,
    height: window.innerHeight,
    scaleFactor: window.devicePixelRatio,
  };
  post({ kind: 'active', place });
}

for (const type of ['load', 'resize', 'focus', 'pointerdown']) {
  window.addEventListener(type, tellPlace, { capture: true });
}

// The browser's own menu is of use in text fields only, for cut, copy and paste.
window.addEventListener('contextmenu', (event) => {
  const [target] = event.composedPath();
  if (!(target instanceof Element && target.matches(':read-write'))) event.preventDefault();
});

// Makes the browser ask before it closes the window, so that the host can decide.
window.addEventListener('beforeunload', (event) => event.preventDefault());
