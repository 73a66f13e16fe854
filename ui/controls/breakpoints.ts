import { useMediaQuery } from './mediaQuery';

/** Window widths in px; a window of exactly this width counts as below. */
export const narrowBreakpoint = 1280;
export const wideBreakpoint = 1500;

export function useBelowNarrowBreakpoint(): boolean {
  return useMediaQuery(`(max-width: ${narrowBreakpoint}px)`);
}

export function useBelowWideBreakpoint(): boolean {
  return useMediaQuery(`(max-width: ${wideBreakpoint}px)`);
}
