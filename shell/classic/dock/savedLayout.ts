import { asList, isObject } from '../../../base/json';
import { useProjectStore } from '../../../document/store/projectStore';
import { useFaceMaskStore } from '../../../face/mask/faceMaskStore';
import { readStoredJson, writeStoredJson } from '../../../ui/storedJson';
import { dockPanelTitles } from './dockPanels';

export const dockLayoutStorageKey = 'kelvra-studio-dock-layout-v8';

/** A panel that older saved layouts still name. */
export const retiredMaskPanelId = 'faceMaskEditor';

/** What the dock itself wrote; only the members named here are looked at. */
interface SavedLayout {
  panels?: Record<string, { contentComponent?: unknown }>;
  grid?: { root?: unknown };
}

interface LayoutNode {
  type?: unknown;
  data?: unknown;
}

interface Tile {
  views?: unknown;
  activeView?: unknown;
}

/** Takes the retired mask panel out of the layout, in place; true when it was there. */
export function migrateDockLayout(layout: unknown): boolean {
  if (!isObject(layout)) return false;
  const { panels, grid } = layout as SavedLayout;
  let isChanged = false;
  if (isObject(panels) && Object.hasOwn(panels, retiredMaskPanelId)) {
    delete (panels as Record<string, unknown>)[retiredMaskPanelId];
    isChanged = true;
  }

  /** True when nothing is left of the node. */
  const clean = (node: unknown): boolean => {
    if (!isObject(node)) return false;
    const { type, data } = node as LayoutNode;
    if (type === 'branch') {
      const kept = asList(data).filter((child) => !clean(child));
      (node as LayoutNode).data = kept;
      return kept.length === 0;
    }
    const tile = (isObject(data) ? data : {}) as Tile;
    const views = asList(tile.views);
    if (!views.includes(retiredMaskPanelId)) return false;
    isChanged = true;
    const left = views.filter((id) => id !== retiredMaskPanelId);
    tile.views = left;
    if (tile.activeView === retiredMaskPanelId) tile.activeView = left[0];
    return left.length === 0;
  };
  clean(isObject(grid) ? grid.root : undefined);
  return isChanged;
}

/** The layout as it was stored, if there is one that makes sense. */
export function readSavedLayout(): unknown {
  const layout = readStoredJson(dockLayoutStorageKey);
  if (migrateDockLayout(layout)) useFaceMaskStore.getState().setRestorePending(true);
  return isObject(layout) && hasOnlyKnownPanels(layout) ? layout : undefined;
}

function hasOnlyKnownPanels({ panels }: SavedLayout): boolean {
  return Object.values(panels ?? {}).every((panel) =>
    Object.hasOwn(dockPanelTitles, String(panel?.contentComponent)),
  );
}

let isResetting = false;

export function storeDockLayout(layout: unknown): void {
  // The page may still be closing, and would bring the old layout back.
  if (!isResetting) writeStoredJson(dockLayoutStorageKey, layout);
}

const question = `Reset the panel layout?

This reloads the editor, and this project has unsaved changes. They will be lost.`;

/** Forgets the saved layout and reloads the page, which then builds the default one. */
export function resetDockLayout(): void {
  if (useProjectStore.getState().isDirty && !window.confirm(question)) return;
  isResetting = true;
  try {
    localStorage.removeItem(dockLayoutStorageKey);
  } catch {}
  window.location.reload();
}
