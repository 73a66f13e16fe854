/*
 * Tells where the main window's content lies and what its native handle is. Both answer null when
 * there is no window or when asking it throws, as a destroyed window does.
 */
import { screen } from 'electron';
import type { WindowGeometry } from '../../bridge/hostRecords';
import { getMainWindow } from '../windows';

/** Where the engine's presenter finds the main window's content on the screen. */
export function contentBounds(): WindowGeometry | null {
  try {
    const bounds = getMainWindow()?.getContentBounds();
    if (!bounds) return null;
    const { x, y, width, height } = bounds;
    // The scale factor is that of the display which the window overlaps most.
    return { x, y, width, height, scaleFactor: screen.getDisplayMatching(bounds).scaleFactor };
  } catch {
    return null;
  }
}

export function nativeHandle(): Uint8Array | null {
  try {
    return getMainWindow()?.getNativeWindowHandle() ?? null;
  } catch {
    return null;
  }
}
