import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { useEscapeDismissal } from '../dismissal';
import { modalStack, tabStops } from './modalStack';

/**
 * Keeps the keyboard inside a modal while the returned ref's element is mounted: first focus, Tab
 * cycle, Escape for the topmost modal only, and focus given back to the opener on close.
 */
export function useModalFocusTrap(onClose: () => void): RefObject<HTMLDivElement | null> {
  const containerRef = useRef<HTMLDivElement>(null);
  // An autofocused child has taken the focus before any effect runs.
  const [focusedBefore] = useState(() => document.activeElement);

  useLayoutEffect(() => {
    const container = containerRef.current;
    if (!container) return;
    const autofocused = container.contains(document.activeElement);
    openers.set(container, autofocused ? focusedBefore : document.activeElement);
    if (!autofocused) focusFirst(container);
    modalStack.push(container);
    const keepInside = (event: KeyboardEvent) => {
      if (event.key === 'Tab' && modalStack.at(-1) === container) cycleFocus(event, container);
    };
    document.addEventListener('keydown', keepInside, true);

    return () => {
      document.removeEventListener('keydown', keepInside, true);
      leaveStack(container);
    };
  }, [focusedBefore]);

  useEscapeDismissal('modal', true, onClose);
  return containerRef;
}

/** What had the focus before each open modal. */
const openers = new WeakMap<HTMLElement, Element | null>();

/** Gives the focus back, or leaves that to the modal above, whose own opener goes away now. */
function leaveStack(container: HTMLElement): void {
  const opener = openers.get(container) ?? null;
  const place = modalStack.indexOf(container);
  modalStack.splice(place, 1);
  const above = modalStack[place];
  if (!above) {
    if (opener instanceof HTMLElement) opener.focus();
  } else if (container.contains(openers.get(above) ?? null)) {
    openers.set(above, opener);
  }
}

function focusFirst(container: HTMLElement): void {
  for (const element of tabStops(container)) {
    element.focus();
    if (document.activeElement === element) return;
  }
}

function cycleFocus(event: KeyboardEvent, container: HTMLElement): void {
  const stops = tabStops(container);
  const [first, last] = [stops[0], stops.at(-1)];
  if (!first || !last) return;
  const current = document.activeElement;
  // A press on the card's text leaves the focus nowhere, from where Tab could leave the modal.
  const atEnd = current === document.body || current === (event.shiftKey ? first : last);
  if (!atEnd) return;
  event.preventDefault();
  (event.shiftKey ? last : first).focus();
}
