import { useEffectEvent, useLayoutEffect } from 'react';

/** A tooltip goes before anything else; what was opened last goes next. */
export type Dismissable = 'tooltip' | 'colourPicker' | 'popover' | 'modal';

interface OpenEntry {
  readonly kind: Dismissable;
  readonly dismiss: () => void;
}

/** Everything on the page that Escape would close, in the order it was opened. */
const open: OpenEntry[] = [];

function handleKey(event: KeyboardEvent): void {
  // While an input method composes text, Escape belongs to it.
  if (event.key !== 'Escape' || event.isComposing) return;
  const next = open.findLast(({ kind }) => kind === 'tooltip') ?? open.at(-1);
  if (!next) return;
  event.preventDefault();
  event.stopPropagation();
  next.dismiss();
}

/** Puts something in line for Escape until the returned function is called. */
function dismissOnEscape(kind: Dismissable, dismiss: () => void): () => void {
  const entry = { kind, dismiss };
  // The window's capture phase comes before any control on the page sees the key.
  if (open.length === 0) window.addEventListener('keydown', handleKey, true);
  open.push(entry);
  return () => {
    const place = open.indexOf(entry);
    if (place < 0) return;
    open.splice(place, 1);
    if (open.length === 0) window.removeEventListener('keydown', handleKey, true);
  };
}

/** Gives a tooltip, colour picker, popover or modal the Escape key while it is open. */
export function useEscapeDismissal(kind: Dismissable, isOpen: boolean, dismiss: () => void): void {
  const dismissLatest = useEffectEvent(dismiss);
  useLayoutEffect(() => {
    if (isOpen) return dismissOnEscape(kind, () => dismissLatest());
  }, [kind, isOpen]);
}
