/** The containers of the open modals, oldest first; the last one is on top. */
export const modalStack: HTMLElement[] = [];

/** True while a dialog relies on what lies behind it. A full-window editor is no such dialog. */
export function isDialogInFront(): boolean {
  const front = modalStack.at(-1);
  return front !== undefined && front.dataset.shortcuts !== 'off';
}

const focusableSelector = [
  'a[href]',
  'button:not(:disabled)',
  'input:not(:disabled)',
  'select:not(:disabled)',
  'textarea:not(:disabled)',
  '[contenteditable="true"]:not([tabindex])',
  '[tabindex]:not([tabindex="-1"])',
].join(',');

/** What the Tab key stops at inside a modal, in document order. */
export function tabStops(container: HTMLElement): HTMLElement[] {
  return focusables(container).filter(isTabStop);
}

/** What `isTabStop` chooses from. Asking it of each takes long in a long list. */
export function focusables(container: HTMLElement): HTMLElement[] {
  return [...container.querySelectorAll<HTMLElement>(focusableSelector)];
}

export function isTabStop(element: HTMLElement): boolean {
  // Only the current item of a tab list or radio group is a stop; the others have index -1.
  return (
    (element.tabIndex >= 0 || element.isContentEditable) &&
    element.checkVisibility({ visibilityProperty: true })
  );
}
