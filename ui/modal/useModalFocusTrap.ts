import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { useEscapeDismissal } from '../dismissal';
import { keepFocusNear } from '../keepFocusNear';
import { focusables, isTabStop, modalStack, tabStops } from './modalStack';

/** What `useFocusTrap` does, and Escape closes the modal when it is the topmost. */
export function useModalFocusTrap(onClose: () => void): RefObject<HTMLDivElement | null> {
  const containerRef = useFocusTrap(focusFirst);
  useEscapeDismissal('modal', true, onClose);
  return containerRef;
}

/**
 * Keeps the keyboard inside a modal while the returned ref's element is mounted: first focus, Tab
 * cycle with the notices above it, a neighbour for each control that goes, and focus given back to
 * the opener on close.
 */
export function useFocusTrap(
  takeFocus: (container: HTMLElement) => void,
): RefObject<HTMLDivElement | null> {
  const containerRef = useRef<HTMLDivElement>(null);
  // An autofocused child has taken the focus before any effect runs.
  const [focusedBefore] = useState(() => document.activeElement);

  useLayoutEffect(() => {
    const container = containerRef.current;
    if (!container) return;
    const autofocused = container.contains(document.activeElement);
    openers.set(container, openerOf(autofocused ? focusedBefore : document.activeElement));
    if (!autofocused) takeFocus(container);
    modalStack.push(container);
    const keepInside = (event: KeyboardEvent) => {
      // A code editor that indents with Tab has answered the key by now.
      if (event.key !== 'Tab' || event.defaultPrevented) return;
      if (modalStack.at(-1) === container) cycleFocus(event, container);
    };
    const keepOutside = (event: KeyboardEvent) => {
      const isLost = event.target === document.body;
      if (isLost || notices()?.contains(event.target as Node)) keepInside(event);
    };
    container.addEventListener('keydown', keepInside);
    document.addEventListener('keydown', keepOutside);
    const letGo = keepFocusNear(container);

    return () => {
      letGo?.();
      container.removeEventListener('keydown', keepInside);
      document.removeEventListener('keydown', keepOutside);
      leaveStack(container);
    };
  }, [focusedBefore, takeFocus]);
  return containerRef;
}

interface Opener {
  readonly element: Element | null;
  /** The part of the page that it lies in, which may show something else by the end. */
  readonly part: HTMLElement | null;
}

/** What had the focus before each open modal. */
const openers = new WeakMap<HTMLElement, Opener>();

/** The last that got the focus back. If it then went away, a modal that follows inherits it. */
let lastOpener: Opener | undefined;

function openerOf(element: Element | null): Opener {
  if (element === document.body && lastOpener?.element?.isConnected === false) return lastOpener;
  return { element, part: element?.closest<HTMLElement>('[role="tabpanel"], section') ?? null };
}

/** Gives the focus back, or leaves that to the modal above, whose own opener goes away now. */
function leaveStack(container: HTMLElement): void {
  const opener = openers.get(container);
  const place = modalStack.indexOf(container);
  modalStack.splice(place, 1);
  const above = modalStack[place];
  if (!above) {
    if (opener) giveBack(opener);
  } else if (opener && container.contains(openers.get(above)?.element ?? null)) {
    openers.set(above, opener);
  }
}

function giveBack(opener: Opener): void {
  const { element, part } = opener;
  if (element?.isConnected) (element as HTMLElement).focus();
  else if (part?.isConnected) tabStops(part)[0]?.focus();
  lastOpener = opener;
}

function focusFirst(container: HTMLElement): void {
  for (const element of focusables(container)) {
    if (isTabStop(element)) element.focus();
    if (document.activeElement === element) return;
  }
}

/** They stand above every modal, and some stay until they are dismissed. */
const notices = () => document.querySelector<HTMLElement>('[data-notices]');

function cycleFocus(event: KeyboardEvent, container: HTMLElement): void {
  const rings = [container, notices()].flatMap((part) => {
    const elements = part ? focusables(part) : [];
    const [first, last] = [elements.find(isTabStop), elements.findLast(isTabStop)];
    return first && last ? [{ first, last }] : [];
  });
  const current = document.activeElement;
  const step = event.shiftKey ? -1 : 1;
  const place = rings.findIndex(({ first, last }) => current === (event.shiftKey ? first : last));
  // A press on the card's text leaves the focus nowhere, from where Tab could leave the modal.
  const isNowhere = rings.some(({ first }) => current !== first && current?.contains(first));
  if (place < 0 && !isNowhere) return;
  const next = rings.at(place < 0 ? Math.min(step, 0) : (place + step) % rings.length);
  event.preventDefault();
  (event.shiftKey ? next?.last : next?.first)?.focus();
}
