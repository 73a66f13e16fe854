import { useMemo } from 'react';
import { platformShortcut } from './pageShortcuts';
import { useRegisteredShortcuts } from './useRegisteredShortcuts';

/** Binds the undo keys of the classic editor. */
export function useUndoRedoShortcuts(undo: () => void, redo: () => void): void {
  const table = useMemo(
    () => ({
      undo: platformShortcut('z', undo, 'Undo', { shift: false }),
      redo: platformShortcut('z', redo, 'Redo', { shift: true }),
      'redo-alt': platformShortcut('y', redo, 'Redo (alternative)'),
    }),
    [undo, redo],
  );
  useRegisteredShortcuts(table);
}
