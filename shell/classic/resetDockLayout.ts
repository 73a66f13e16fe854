import { useProjectStore } from '../../document/store/projectStore';
import { dockLayoutStorageKey } from './dockPanels';

const question = `Reset the panel layout?

This reloads the editor, and this project has unsaved changes. They will be lost.`;

/** Forgets the saved layout and reloads the page, which then builds the default one. */
export function resetDockLayout(): void {
  if (useProjectStore.getState().isDirty && !window.confirm(question)) return;
  try {
    localStorage.removeItem(dockLayoutStorageKey);
  } catch {}
  window.location.reload();
}
