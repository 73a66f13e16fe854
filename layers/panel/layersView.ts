import { createContext, useContext } from 'react';
import { createStore, type StoreApi, useStore } from 'zustand';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { reorderLayerStack } from '../../document/stack/reorderLayerStack';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { useViewportStore } from '../../scene/viewport/viewportStore';
import { useShellUi } from '../../workbench/shellUi';
import { duplicateModelRow, isDuplicableModelRow } from '../duplicateModelRow';
import { stepTarget } from '../layerOrder';
import { removeLayerRow } from '../removeLayerRow';
import { selectLayerRow } from '../selectLayerRow';

interface LayersViewState {
  /** The row that Tab leads to: the one that last had the focus. */
  readonly currentId: string | null;
  readonly renamingId: string | null;
  /** Containers whose rows are hidden. */
  readonly folded: ReadonlySet<string>;
  readonly dragged: LayerStackRow | null;
  /** The row that the dragged one is held over. */
  readonly over: LayerStackRow | null;
}

/** What one Layers panel shows, and what its author does there. */
export class LayersView {
  readonly state: StoreApi<LayersViewState> = createStore(() => ({
    currentId: null,
    renamingId: null,
    folded: new Set<string>(),
    dragged: null,
    over: null,
  }));
  tree: HTMLElement | null = null;

  /** The rows that are not folded away. */
  visibleRows(): readonly LayerStackRow[] {
    return withoutFolded(currentRows(), this.state.getState().folded);
  }

  /** Hands the row to the Inspector, the stage and its tools. */
  select(row: LayerStackRow): void {
    this.state.setState({ currentId: row.id });
    const file = selectLayerRow(row);
    if (file) useViewportStore.getState().setSelectedModelAssetId(file.id);
  }

  toggleFold({ id }: Pick<LayerStackRow, 'id'>): void {
    const { folded } = this.state.getState();
    const others = new Set(folded);
    if (!others.delete(id)) others.add(id);
    this.state.setState({ folded: others });
  }

  startRenaming({ id }: LayerStackRow): void {
    if (id !== 'camera') this.state.setState({ renamingId: id });
  }

  finishRenaming(row: LayerStackRow, name: string | null): void {
    if (this.state.getState().renamingId !== row.id) return;
    this.state.setState({ renamingId: null });
    if (name !== null) this.rename(row, name);
  }

  rename(row: LayerStackRow, name: string): void {
    const title = name.trim().slice(0, 80);
    if (!title || title === row.title) return;
    useProjectStore.getState().renameLayer(row.id, title);
    const { selection, select } = useShellUi.getState();
    if (selection?.id === row.id) select({ ...selection, name: title });
  }

  moveStep(row: LayerStackRow, direction: -1 | 1): void {
    const target = stepTarget(this.visibleRows(), row, direction);
    if (target) this.moveTo(row, target);
  }

  moveTo(row: LayerStackRow, target: LayerStackRow): void {
    let hasMoved = false;
    editManifest((manifest) => {
      const moved = reorderLayerStack(manifest, row, target);
      hasMoved = moved !== manifest;
      return moved;
    });
    if (!hasMoved) return;
    this.focusSoon([row.id]);
  }

  duplicate(row: LayerStackRow): void {
    duplicateModelRow(row);
  }

  /** Goes on to the next row, unless this one stayed: another press is not meant for its neighbour. */
  remove(row: LayerStackRow): void {
    const rows = this.visibleRows().map(({ id }) => id);
    const place = rows.indexOf(row.id);
    removeLayerRow(row);
    const { selection, select } = useShellUi.getState();
    const isGone = !this.visibleRows().some(({ id }) => id === row.id);
    if (isGone && selection?.id === row.id) select(null);
    this.focusSoon([row.id, ...rows.slice(place + 1), ...rows.slice(0, place).reverse()]);
  }

  /** What is chosen elsewhere, such as on the canvas, may lie far down the list or in a folded group. */
  reveal(id: string | undefined): void {
    const parentId = currentRows().find((row) => row.id === id)?.parentId;
    if (parentId !== undefined && this.state.getState().folded.has(parentId)) {
      this.toggleFold({ id: parentId });
    }
    if (id !== undefined) this.state.setState({ currentId: id });
    requestAnimationFrame(() => this.rowElement(id)?.scrollIntoView({ block: 'nearest' }));
  }

  focus(id: string | undefined): void {
    const row = this.rowElement(id);
    row?.focus();
    // A row that was moved has the focus already and may have left the view.
    row?.scrollIntoView({ block: 'nearest' });
  }

  private rowElement(id: string | undefined): HTMLElement | undefined {
    const rows = this.tree?.querySelectorAll<HTMLElement>('[data-row-id]') ?? [];
    return [...rows].find(({ dataset }) => dataset.rowId === id);
  }

  /** Focuses the first of these rows that is there once the tree has been drawn again. */
  private focusSoon(ids: readonly string[]): void {
    requestAnimationFrame(() => {
      const { activeElement, body } = document;
      // By the time a slow machine has drawn, its author may be elsewhere.
      if (activeElement !== body && !this.tree?.contains(activeElement)) return;
      const left = new Set(this.visibleRows().map(({ id }) => id));
      this.focus(ids.find((id) => left.has(id)));
    });
  }

  /** Keys pressed on the row itself; true when the row has taken them. */
  handleKey(row: LayerStackRow, event: KeyCombination): boolean {
    const act = this.actionFor(row, event);
    act?.();
    return act !== undefined;
  }

  private actionFor(row: LayerStackRow, event: KeyCombination): (() => void) | undefined {
    const { key, ctrlKey, metaKey, altKey } = event;
    if (ctrlKey || metaKey) {
      const copies = key.toLowerCase() === 'd' && isDuplicableModelRow(row);
      return copies ? () => this.duplicate(row) : undefined;
    }
    if (altKey) return undefined;
    const rows = this.visibleRows();
    const place = rows.findIndex(({ id }) => id === row.id);
    const goTo = (index: number) => () => this.focus(rows[index]?.id);
    const isFolded = this.state.getState().folded.has(row.id);
    const fold = () => this.toggleFold(row);
    const actions: Readonly<Record<string, (() => void) | undefined>> = {
      F2: () => this.startRenaming(row),
      Delete: () => this.remove(row),
      Backspace: () => this.remove(row),
      ArrowDown: goTo(place + 1),
      ArrowUp: goTo(place - 1),
      Home: goTo(0),
      End: goTo(rows.length - 1),
      // As in every tree: in and out of what holds rows.
      ArrowRight: row.childCount === undefined ? undefined : isFolded ? fold : goTo(place + 1),
      ArrowLeft:
        row.childCount !== undefined && !isFolded
          ? fold
          : row.parentId !== undefined
            ? () => this.focus(row.parentId)
            : undefined,
    };
    return actions[key];
  }
}

function currentRows(): readonly LayerStackRow[] {
  const { project } = useProjectStore.getState();
  return project ? currentLayerStack(project.manifest, project.assets) : [];
}

type KeyCombination = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey'>;

export function withoutFolded(
  rows: readonly LayerStackRow[],
  folded: ReadonlySet<string>,
): readonly LayerStackRow[] {
  return folded.size === 0
    ? rows
    : rows.filter(({ parentId }) => !parentId || !folded.has(parentId));
}

export const LayersViewContext = createContext<LayersView | null>(null);

export function useLayersView(): LayersView {
  const view = useContext(LayersViewContext);
  if (!view) throw new Error('A layer row needs a Layers panel around it.');
  return view;
}

export function useViewState<Part>(view: LayersView, pick: (state: LayersViewState) => Part): Part {
  return useStore(view.state, pick);
}
