import { undoOwner } from '../document/session/undoOwner';
import { isDialogInFront } from '../ui/modal/modalStack';
import { AppSurfaceStore } from './appSurface';

const conditions = { undo: 'canUndo', redo: 'canRedo' } as const;

/**
 * Undoes or redoes in the open editor, else in the filter. Does nothing under a dialog or on the home
 * screen.
 */
export function stepInFront(step: 'undo' | 'redo'): void {
  if (isDialogInFront() || AppSurfaceStore.getState().surface === 'home') return;
  const owner = undoOwner();
  if (owner[conditions[step]]()) owner[step]();
}
