/*
 * Turns the actions it is given into a table of shortcuts and keeps that table in the page's
 * registry while the component is mounted. Undo and redo are there in any case and go to
 * stepInFront; the other commands depend on the actions.
 */
import { useMemo } from 'react';
import { stepInFront } from '../../workbench/stepInFront';
import { platformShortcut } from './pageShortcuts';
import type { ShortcutDefinition } from './ShortcutRegistry';
import { useRegisteredShortcuts } from './useRegisteredShortcuts';

export interface ProjectShortcutActions {
  readonly onSave?: () => void;
  readonly onSaveAs?: () => void;
  readonly onExport?: () => void;
  readonly onOpen?: () => void;
  readonly onNew?: () => void;
}

const undo = () => stepInFront('undo');
const redo = () => stepInFront('redo');

/** Binds the project's commands to the keys of the page; a command without an action has no key. */
export function useProjectShortcuts(actions: ProjectShortcutActions): void {
  const { onSave, onSaveAs, onExport, onOpen, onNew } = actions;
  // Actions should keep their identity between renders: a new function makes a new table, and all
  // its shortcuts are removed and registered again.
  const table = useMemo(() => {
    // Undo needs shift to be up; otherwise, being registered first, it would also take
    // Ctrl+Shift+Z from redo.
    const shortcuts: Record<string, ShortcutDefinition> = {
      'project-undo': platformShortcut('z', undo, 'Undo', { shift: false }),
      'project-redo': platformShortcut('z', redo, 'Redo', { shift: true }),
      'project-redo-alt': platformShortcut('y', redo, 'Redo', { shift: false }),
    };
    const add = (
      id: string,
      key: string,
      action: (() => void) | undefined,
      description: string,
      shift?: boolean,
    ) => {
      if (action) shortcuts[id] = platformShortcut(key, action, description, { shift });
    };
    add('project-save', 's', onSave, 'Save', false);
    add('project-save-as', 's', onSaveAs, 'Save as', true);
    add('project-export', 'e', onExport, 'Export');
    add('project-open', 'o', onOpen, 'Open');
    add('project-new', 'n', onNew, 'New filter');
    return shortcuts;
  }, [onSave, onSaveAs, onExport, onOpen, onNew]);
  useRegisteredShortcuts(table);
}
