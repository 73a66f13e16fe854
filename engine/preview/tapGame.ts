import type { KeyboardEvent, PointerEvent } from 'react';
import type { PreviewSession } from './previewSession';

/** Hands a press on the canvas to the filter's game. */
export function tapGame(session: PreviewSession, event: PointerEvent<HTMLCanvasElement>): void {
  const box = event.currentTarget.getBoundingClientRect();
  const x = (event.clientX - box.left) / box.width;
  const y = (event.clientY - box.top) / box.height;
  // Also false for a box without size.
  if (x >= 0 && x <= 1 && y >= 0 && y <= 1) session.game((driver) => driver.gameTap(x, y));
}

/** Without a pointer, a tap goes to the middle. */
export function tapGameByKey(session: PreviewSession, event: KeyboardEvent): void {
  if (event.key !== 'Enter' && event.key !== ' ') return;
  event.preventDefault();
  session.game((driver) => driver.gameTap(0.5, 0.5));
}
