/*
 * Shows a question with its buttons in a dialog and resolves with the index of the one pressed.
 * Cancelling resolves with the request's cancelId, so the caller gets a number either way.
 */
import type { DialogRequest } from '../linkMessages';
import { element, openFrame } from './dialogFrame';

type MessageRequest = Extract<DialogRequest, { type: 'message' }>;

export function showMessageBox(request: MessageRequest): Promise<number> {
  return new Promise((resolve) => {
    const { dialog, close } = openFrame();
    const answer = (button: number) => {
      close();
      resolve(button);
    };
    const buttons = request.buttons.map((label, index) =>
      element('button', { textContent: label, onclick: () => answer(index) }),
    );
    dialog.setAttribute('aria-label', request.title || request.message);
    dialog.append(
      element('h1', { textContent: request.message }),
      element('p', { textContent: request.detail }),
      element('footer', {}, ...buttons),
    );
    dialog.addEventListener('cancel', (event) => {
      // Keeps the browser from closing the dialog by itself, as answer does that together with
      // resolving.
      event.preventDefault();
      answer(request.cancelId);
    });
    buttons[request.defaultId]?.focus();
  });
}
