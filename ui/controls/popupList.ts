import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useEscapeDismissal } from '../dismissal';
import { type Anchor, type PopupPlacement, useAnchoredPopup } from './anchoredPopup';

export interface PopupListEntry {
  readonly label: string;
  readonly disabled?: boolean;
}

type Direction = 1 | -1;

/** After this long, a letter begins a new word. */
const typingPauseMs = 700;

/** The first entry that passes, from `start` in the given direction, round both ends. */
function search<T>(
  entries: readonly T[],
  start: number,
  direction: Direction,
  passes: (entry: T) => boolean,
): number | undefined {
  const count = entries.length;
  for (let tried = 0; tried < count; tried += 1) {
    const index = (((start + direction * tried) % count) + count) % count;
    const entry = entries[index];
    if (entry !== undefined && passes(entry)) return index;
  }
  return undefined;
}

/** The first enabled entry from `start` in the given direction, round both ends. */
export function nextEnabledIndex(
  entries: readonly { readonly disabled?: boolean }[],
  start: number,
  direction: Direction,
): number | undefined {
  return search(entries, start, direction, (entry) => !entry.disabled);
}

interface PopupListOptions {
  readonly entries: readonly PopupListEntry[];
  readonly anchor: Anchor;
  readonly neededHeight: number;
  readonly focusOpener: () => void;
  readonly choose: (index: number) => void;
}

export interface PopupList {
  readonly open: boolean;
  readonly placement: PopupPlacement | null;
  readonly activeIndex: number;
  /** The active entry was last moved by keys, not by the pointer. */
  readonly keyboardMode: boolean;
  readonly listRef: React.RefObject<HTMLDivElement | null>;
  readonly show: (activeIndex: number | undefined, byKeyboard: boolean) => void;
  /** Closes the list and gives the focus back to the opener. */
  readonly close: () => void;
  readonly pointAt: (index: number) => void;
  readonly handleKey: (event: KeyboardEvent) => void;
}

/**
 * What select lists and menus share: the list has the focus while it is open, and one of its entries
 * is the active one.
 */
export function usePopupList(options: PopupListOptions): PopupList {
  const { entries, anchor, neededHeight, focusOpener, choose } = options;
  const listRef = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  const [activeIndex, setActiveIndex] = useState(0);
  const [keyboardMode, setKeyboardMode] = useState(false);
  const typed = useRef<{ text: string; pause?: ReturnType<typeof setTimeout> }>({ text: '' });
  const forgetTyped = () => {
    typed.current = { text: '' };
  };
  const placement = useAnchoredPopup(anchor, open, neededHeight);
  const shown = placement !== null;

  useLayoutEffect(() => {
    if (shown) listRef.current?.focus({ preventScroll: true });
  }, [shown]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list names the active entry
  useLayoutEffect(() => {
    if (!shown || !keyboardMode) return;
    const active = listRef.current?.getAttribute('aria-activedescendant');
    if (active) document.getElementById(active)?.scrollIntoView({ block: 'nearest' });
  }, [shown, keyboardMode, activeIndex]);

  useEffect(() => {
    if (!open) return;
    const closeFromOutside = (event: PointerEvent) => {
      const target = event.target as Node;
      const inside = anchor.current?.contains(target) || listRef.current?.contains(target);
      if (!inside) setOpen(false);
    };
    document.addEventListener('pointerdown', closeFromOutside, true);
    return () => document.removeEventListener('pointerdown', closeFromOutside, true);
  }, [open, anchor]);

  const close = () => {
    setOpen(false);
    focusOpener();
  };
  // Escape closes the list first, and not the dialog around it with all that was entered.
  useEscapeDismissal('popover', open, close);

  const moveTo = (index: number | undefined) => {
    setKeyboardMode(true);
    if (index !== undefined) setActiveIndex(index);
  };

  const actions: Readonly<Record<string, () => void>> = {
    ArrowDown: () => moveTo(nextEnabledIndex(entries, activeIndex + 1, 1)),
    ArrowUp: () => moveTo(nextEnabledIndex(entries, activeIndex - 1, -1)),
    Home: () => moveTo(nextEnabledIndex(entries, 0, 1)),
    End: () => moveTo(nextEnabledIndex(entries, entries.length - 1, -1)),
    Enter: () => choose(activeIndex),
    ' ': () => choose(activeIndex),
  };

  const typeLetter = (letter: string) => {
    clearTimeout(typed.current.pause);
    const text = typed.current.text + letter.toLowerCase();
    typed.current = { text, pause: setTimeout(forgetTyped, typingPauseMs) };
    // The same letter again and again goes through all that begin with it.
    const isRepeated = text === text[0]?.repeat(text.length);
    const wanted = isRepeated ? letter.toLowerCase() : text;
    const startsAsTyped = ({ disabled, label }: PopupListEntry) =>
      !disabled && label.toLowerCase().startsWith(wanted);
    moveTo(search(entries, activeIndex + (isRepeated ? 1 : 0), 1, startsAsTyped));
  };

  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Tab') return setOpen(false);
    const isInName = event.key === ' ' && typed.current.text !== '';
    const act = isInName ? undefined : actions[event.key];
    if (isInName) event.preventDefault();
    if (act) {
      event.preventDefault();
      act();
    } else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey) {
      typeLetter(event.key);
    }
  };

  return {
    open,
    placement,
    activeIndex,
    keyboardMode,
    listRef,
    show: (index, byKeyboard) => {
      forgetTyped();
      setActiveIndex(index ?? 0);
      setKeyboardMode(byKeyboard);
      setOpen(true);
    },
    close,
    pointAt: (index) => {
      if (entries[index]?.disabled) return;
      setActiveIndex(index);
      setKeyboardMode(false);
    },
    handleKey,
  };
}
