import { useEffect, useMemo } from 'react';
import { isUndoClaimed } from '../../document/session/undoOwner';
import { useProjectStore } from '../../document/store/projectStore';
import { runToAllDestinations } from '../../preview/runToAllDestinations';
import { stepModelMove } from '../../scene/viewport/models/modelMoves';
import { platformShortcut } from '../shortcuts/pageShortcuts';
import { stepInFront } from '../shortcuts/stepInFront';
import { useRegisteredShortcuts } from '../shortcuts/useRegisteredShortcuts';
import { useUndoRedoShortcuts } from '../shortcuts/useUndoRedoShortcuts';
import { saveFilter } from './file/fileCommands';

/** An open editor window has the keys; otherwise they move models, and only the menu undoes edits. */
const stepBackOrForth = (step: 'undo' | 'redo') =>
  isUndoClaimed() ? stepInFront(step) : stepModelMove(step);
const undo = () => stepBackOrForth('undo');
const redo = () => stepBackOrForth('redo');

export function useClassicKeys(): void {
  useUndoRedoShortcuts(undo, redo);
  useRegisteredShortcuts(
    useMemo(
      () => ({
        'live-preview-refresh': platformShortcut(
          'r',
          () => void runToAllDestinations(),
          'Refresh preview on device',
        ),
      }),
      [],
    ),
  );
  useEffect(() => {
    window.addEventListener('keydown', saveByKey);
    return () => window.removeEventListener('keydown', saveByKey);
  }, []);
}

/** Also while the author types, and never the browser's own dialog. */
function saveByKey(event: KeyboardEvent): void {
  if (event.key.toLowerCase() !== 's' || !(event.metaKey || event.ctrlKey)) return;
  // An editor within the window has stored its own text.
  if (event.defaultPrevented) return;
  event.preventDefault();
  if (useProjectStore.getState().project) void saveFilter(event.shiftKey);
}
