import type { KeyboardEvent, ReactNode } from 'react';
import { nextEnabledIndex } from './popupList';

export interface ChoiceItem {
  readonly value: string;
  readonly label: ReactNode;
  readonly disabled?: boolean;
}

/** The enabled item that a key selects, or undefined for a key that selects none. */
function targetOf(key: string, items: readonly ChoiceItem[], current: number): number | undefined {
  switch (key) {
    case 'ArrowRight':
    case 'ArrowDown':
      return nextEnabledIndex(items, current + 1, 1);
    case 'ArrowLeft':
    case 'ArrowUp':
      return nextEnabledIndex(items, current - 1, -1);
    case 'Home':
      return nextEnabledIndex(items, 0, 1);
    default:
      return nextEnabledIndex(items, items.length - 1, -1);
  }
}

const endKeys = new Set(['Home', 'End']);
const choiceKeys = new Set(['ArrowRight', 'ArrowDown', 'ArrowLeft', 'ArrowUp', ...endKeys]);

/**
 * The key handler of a row of choices, in which the selected one is the only tab stop and the arrow
 * keys move the selection itself. Entries are found by their `data-value`.
 */
export function useRovingChoice(
  items: readonly ChoiceItem[],
  value: string,
  onChange: (value: string) => void,
): (event: KeyboardEvent<HTMLElement>) => void {
  return (event) => {
    if (!choiceKeys.has(event.key)) return;
    event.preventDefault();
    const current = items.findIndex((item) => item.value === value);
    const target = items[targetOf(event.key, items, current) ?? -1];
    if (!target) {
      if (endKeys.has(event.key)) onChange(value);
      return;
    }
    onChange(target.value);
    const container = event.currentTarget;
    // By the next frame the new selection is drawn and can take the focus.
    requestAnimationFrame(() => {
      container.querySelector<HTMLElement>(`[data-value="${CSS.escape(target.value)}"]`)?.focus();
    });
  };
}
