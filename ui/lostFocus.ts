import { type RefObject, useEffect, useRef } from 'react';
import { tabStops } from './modal/modalStack';

/**
 * For a place whose controls come and go: when the focused one has gone with a change of `state`, the
 * first control within the returned ref's element gets the focus.
 */
export function useLostFocus<Place extends HTMLElement>(
  state: string | number | boolean,
): RefObject<Place | null> {
  const place = useRef<Place>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the change itself is what matters
  useEffect(() => {
    const isLost = document.activeElement === document.body;
    if (isLost && place.current) tabStops(place.current)[0]?.focus();
  }, [state]);
  return place;
}
