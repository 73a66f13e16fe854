import { type RefObject, useLayoutEffect } from 'react';

/**
 * Marks what floats over the page with `data-aside`, for its styles to put it elsewhere, while it would
 * cover the focused control.
 */
export function useClearOfFocus(floating: RefObject<HTMLElement | null>): void {
  // With each drawing, as contents change the size.
  useLayoutEffect(() => stepAside(floating.current));
  useLayoutEffect(() => {
    const onFocus = () => stepAside(floating.current);
    document.addEventListener('focusin', onFocus);
    return () => document.removeEventListener('focusin', onFocus);
  }, [floating]);
}

function stepAside(element: HTMLElement | null): void {
  const focused = document.activeElement;
  if (!element || !focused || focused === document.body || element.contains(focused)) return;
  const covers = () => {
    const [one, other] = [element.getBoundingClientRect(), focused.getBoundingClientRect()];
    return (
      one.left < other.right &&
      other.left < one.right &&
      one.top < other.bottom &&
      other.top < one.bottom
    );
  };
  element.removeAttribute('data-aside');
  if (!covers()) return;
  element.setAttribute('data-aside', '');
  // Of what fills the window, a part is covered either way.
  if (covers()) element.removeAttribute('data-aside');
}
