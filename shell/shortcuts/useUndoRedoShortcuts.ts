import { stepInFront } from '../../workbench/stepInFront';
import { platformShortcut } from './pageShortcuts';
import { useRegisteredShortcuts } from './useRegisteredShortcuts';

const undo = () => stepInFront('undo');
const redo = () => stepInFront('redo');

const shortcuts = {
  undo: platformShortcut('z', undo, 'Undo', { shift: false }),
  redo: platformShortcut('z', redo, 'Redo', { shift: true }),
  'redo-alt': platformShortcut('y', redo, 'Redo (alternative)'),
};

/** Binds the undo keys of the classic editor, which do the same as its Edit menu. */
export function useUndoRedoShortcuts(): void {
  useRegisteredShortcuts(shortcuts);
}
