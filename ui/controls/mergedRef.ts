/*
 * Joins two refs in one callback that stays the same until either changes, because React detaches
 * and reattaches an element whenever its callback ref is a new function.
 */
import { type Ref, type RefCallback, type RefObject, useCallback } from 'react';

/** One ref that fills the component's own and the caller's. */
export function useMergedRef<T>(
  own: RefObject<T | null>,
  given: Ref<T> | undefined,
): RefCallback<T> {
  return useCallback(
    (element: T | null) => {
      own.current = element;
      if (typeof given !== 'function') {
        if (given) given.current = element;
        return;
      }
      const release = given(element);
      // React calls a returned cleanup instead of passing null, so a `given` without its own
      // cleanup gets its null here.
      return () => {
        own.current = null;
        if (typeof release === 'function') release();
        else given(null);
      };
    },
    [own, given],
  );
}
