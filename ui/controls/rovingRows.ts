import { type KeyboardEvent, useState } from 'react';

interface RovingRowsOptions {
  readonly count: number;
  /** With more than one, the left and right arrows move too. */
  readonly columns?: number;
  readonly initial?: number;
}

/**
 * Lets one row of a list take the Tab key, and the arrows lead to the others. Rows are the options
 * inside the element that gets the key handler.
 */
export function useRovingRows({ count, columns = 1, initial = 0 }: RovingRowsOptions) {
  const [remembered, setTabStop] = useState(initial);

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const step = stepOf(event.key, columns);
    if (step === undefined || event.defaultPrevented || count === 0) return;
    event.preventDefault();
    const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="option"]')];
    const focused = rows.indexOf(document.activeElement as HTMLElement);
    const wanted = focused < 0 && Number.isFinite(step) ? 0 : focused + step;
    const target = Math.min(Math.max(wanted, 0), rows.length - 1);
    setTabStop(target);
    rows[target]?.focus();
  };

  return { tabStop: Math.min(remembered, count - 1), setTabStop, handleKey };
}

function stepOf(key: string, columns: number): number | undefined {
  switch (key) {
    case 'ArrowDown':
      return columns;
    case 'ArrowUp':
      return -columns;
    case 'ArrowRight':
      return columns > 1 ? 1 : undefined;
    case 'ArrowLeft':
      return columns > 1 ? -1 : undefined;
    case 'Home':
      return Number.NEGATIVE_INFINITY;
    case 'End':
      return Number.POSITIVE_INFINITY;
  }
}
