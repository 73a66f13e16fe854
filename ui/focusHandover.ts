import { type RefObject, useLayoutEffect } from 'react';
import { tabStops } from './modal/modalStack';

const rowSelector = 'tr, li, [role="option"], [role="treeitem"], [role="alert"], [role="status"]';

/**
 * Keeps the keyboard's place when the row that the element is or lies in goes away with the focus:
 * the same control of the row that follows gets it.
 */
export function useFocusHandover(element: RefObject<Element | null>): void {
  useLayoutEffect(
    () => () => {
      const row = element.current?.closest<HTMLElement>(rowSelector);
      const focused = document.activeElement as HTMLElement | null;
      if (!row?.contains(focused) || !focused) return;
      const place = tabStops(row).indexOf(focused);
      const candidates = [row, row.nextElementSibling, row.previousElementSibling];
      // The row is still in the page now; by then it is known which rows have stayed.
      queueMicrotask(() => {
        if (document.activeElement !== document.body) return;
        const heir = candidates.find(
          (candidate): candidate is HTMLElement =>
            candidate?.isConnected === true && candidate.matches(rowSelector),
        );
        if (heir) (tabStops(heir)[place] ?? heir).focus();
      });
    },
    [element],
  );
}
