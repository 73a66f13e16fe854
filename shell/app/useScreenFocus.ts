import { type RefObject, useEffect, useRef } from 'react';
import type { AppSurface } from '../../workbench/appSurface';

/** What had the focus goes away with its screen: the new one gets it, so that Tab begins there. */
export function useScreenFocus(surface: AppSurface): RefObject<HTMLDivElement | null> {
  const screen = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another screen shows
  useEffect(() => {
    const focused = document.activeElement;
    if (!focused || focused === document.body || !focused.checkVisibility()) {
      screen.current?.focus({ preventScroll: true });
    }
  }, [surface]);
  return screen;
}
