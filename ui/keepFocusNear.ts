import { focusables, isTabStop } from './modal/modalStack';

/**
 * A ref for a panel whose controls come and go: when the one with the focus goes, the next that stays
 * gets it, and the keyboard keeps its place.
 */
export function keepFocusNear(panel: HTMLElement | null): (() => void) | undefined {
  if (!panel) return undefined;
  let stops: readonly HTMLElement[] = [];
  let focused: HTMLElement | null = null;
  const remember = ({ target }: FocusEvent) => {
    stops = focusables(panel);
    focused = target as HTMLElement;
  };
  const observer = new MutationObserver(() => {
    if (!focused || focused.isConnected || document.activeElement !== document.body) return;
    const place = stops.indexOf(focused);
    const nearest = [...stops.slice(place + 1), ...stops.slice(0, Math.max(place, 0)).reverse()];
    focused = null;
    nearest.find((stop) => panel.contains(stop) && isTabStop(stop))?.focus();
  });
  panel.addEventListener('focusin', remember);
  observer.observe(panel, { childList: true, subtree: true });
  return () => {
    panel.removeEventListener('focusin', remember);
    observer.disconnect();
  };
}
