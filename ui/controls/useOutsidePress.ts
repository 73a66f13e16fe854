import { type RefObject, useEffect, useEffectEvent } from 'react';

/** Hears of presses anywhere else on the page. */
export function useOutsidePress(
  inside: RefObject<HTMLElement | null>,
  active: boolean,
  onPress: () => void,
): void {
  const press = useEffectEvent(onPress);
  useEffect(() => {
    if (!active) return;
    const watch = (event: PointerEvent) => {
      if (!event.composedPath().includes(inside.current as EventTarget)) press();
    };
    // Capturing, because panels may keep their presses to themselves.
    document.addEventListener('pointerdown', watch, true);
    return () => document.removeEventListener('pointerdown', watch, true);
  }, [inside, active]);
}
