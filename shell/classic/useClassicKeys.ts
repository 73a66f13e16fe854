/*
 * Binds the keyboard of the classic shell: undo and redo, the preview refresh and the gizmo modes
 * go through the shortcut registry, while saving has a window listener of its own.
 */
import { useEffect, useMemo } from 'react';
import { useProjectStore } from '../../document/store/projectStore';
import { runToAllDestinations } from '../../preview/runToAllDestinations';
import { type GizmoMode, useViewportStore } from '../../scene/viewport/viewportStore';
import { modalStack } from '../../ui/modal/modalStack';
import { platformShortcut } from '../shortcuts/pageShortcuts';
import type { ShortcutDefinition } from '../shortcuts/ShortcutRegistry';
import { useRegisteredShortcuts } from '../shortcuts/useRegisteredShortcuts';
import { useUndoRedoShortcuts } from '../shortcuts/useUndoRedoShortcuts';
import { saveFilter } from './file/fileCommands';

const gizmoShortcut = (key: string, mode: GizmoMode, description: string): ShortcutDefinition => ({
  key,
  description,
  ctrl: false,
  meta: false,
  alt: false,
  // While a modal is open the key does nothing, so the gizmo doesn't change behind it.
  handler: () => {
    if (modalStack.length === 0) useViewportStore.getState().setGizmoMode(mode);
  },
});

export function useClassicKeys(): void {
  useUndoRedoShortcuts();
  // The memo keeps one object across renders, so the hook is handed the same definitions each
  // time.
  useRegisteredShortcuts(
    useMemo(
      () => ({
        'live-preview-refresh': platformShortcut(
          'r',
          () => void runToAllDestinations(),
          'Refresh preview on device',
        ),
        'gizmo-move': gizmoShortcut('g', 'translate', 'Move'),
        'gizmo-rotate': gizmoShortcut('r', 'rotate', 'Rotate'),
        'gizmo-scale': gizmoShortcut('s', 'scale', 'Scale'),
      }),
      [],
    ),
  );
  useEffect(() => {
    window.addEventListener('keydown', saveByKey);
    return () => window.removeEventListener('keydown', saveByKey);
  }, []);
}

/** Also while the author types: a text editor stores its text by the same key, before this. */
function saveByKey(event: KeyboardEvent): void {
  // Shift turns the key into "S", hence the lower case.
  if (event.key.toLowerCase() !== 's' || !(event.metaKey || event.ctrlKey)) return;
  event.preventDefault();
  // The browser's own save is held back even without a project. Shift is passed on: Ctrl+S calls
  // saveFilter(false), Ctrl+Shift+S saveFilter(true).
  if (useProjectStore.getState().project) void saveFilter(event.shiftKey);
}
