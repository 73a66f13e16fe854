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
 * cycle, a neighbour for each control that goes, and focus given back to the opener on close.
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
    const catchLost = (event: KeyboardEvent) => {
      if (event.target === document.body) keepInside(event);
    };
    container.addEventListener('keydown', keepInside);
    document.addEventListener('keydown', catchLost);
    const letGo = keepFocusNear(container);

    return () => {
      letGo?.();
      container.removeEventListener('keydown', keepInside);
      document.removeEventListener('keydown', catchLost);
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

function openerOf(element: Element | null): Opener {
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

function giveBack({ element, part }: Opener): void {
  if (element?.isConnected) (element as HTMLElement).focus();
  else if (part?.isConnected) tabStops(part)[0]?.focus();
}

function focusFirst(container: HTMLElement): void {
  for (const element of focusables(container)) {
    if (isTabStop(element)) element.focus();
    if (document.activeElement === element) return;
  }
}

function cycleFocus(event: KeyboardEvent, container: HTMLElement): void {
  const elements = focusables(container);
  const [first, last] = [elements.find(isTabStop), elements.findLast(isTabStop)];
  if (!first || !last) return;
  const current = document.activeElement;
  // A press on the card's text leaves the focus nowhere, from where Tab could leave the modal.
  const isNowhere = current !== first && current?.contains(first);
  const atEnd = isNowhere || current === (event.shiftKey ? first : last);
  if (!atEnd) return;
  event.preventDefault();
  (event.shiftKey ? last : first).focus();
}
