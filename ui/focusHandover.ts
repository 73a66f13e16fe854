import { type FocusEvent, type RefObject, useLayoutEffect, useRef } from 'react';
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

/**
 * Handlers for something that comes and goes by itself, such as notices: when it goes with the focus,
 * the control that had it before gets it back.
 */
export function useFocusReturn(isShown: boolean) {
  const origin = useRef<HTMLElement | null>(null);
  useLayoutEffect(() => {
    if (isShown) return;
    if (origin.current?.isConnected && document.activeElement === document.body) {
      origin.current.focus();
    }
    origin.current = null;
  }, [isShown]);
  const isOutside = ({ currentTarget, relatedTarget }: FocusEvent) =>
    !currentTarget.contains(relatedTarget);
  return {
    onFocus: (event: FocusEvent) => {
      if (isOutside(event)) origin.current = event.relatedTarget as HTMLElement | null;
    },
    onBlur: (event: FocusEvent) => {
      if (isOutside(event)) origin.current = null;
    },
  };
}
