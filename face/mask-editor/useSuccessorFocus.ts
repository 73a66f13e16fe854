import { type RefObject, useEffect, useRef } from 'react';
import { tabStops } from '../../ui/modal/modalStack';

/**
 * For a place where a control makes way for others. When the focus has gone with a change of `state`,
 * the first control that now stands within the returned ref's element gets it, and not a neighbour.
 */
export function useSuccessorFocus(state: string | number): RefObject<HTMLDivElement | null> {
  const place = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the change itself is what matters
  useEffect(() => {
    const isLost = document.activeElement === document.body;
    if (isLost && place.current) tabStops(place.current)[0]?.focus();
  }, [state]);
  return place;
}
