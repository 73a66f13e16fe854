import type { FilterManifest } from '../filterManifest';
import { applyStackOrder } from './applyStackOrder';
import { buildLayerStack } from './layerStack';
import type { LayerStackRow } from './layerStackRow';
import { canReorder, reorderSiblings } from './reorderRules';

/**
 * Moves a row into the target's place. The very same manifest comes back when the move is refused or
 * when the stack would not come out as planned.
 */
export function reorderLayerStack(
  manifest: FilterManifest,
  moving: LayerStackRow,
  target: LayerStackRow,
): FilterManifest {
  if (!canReorder(moving, target)) return manifest;
  const before = buildLayerStack(manifest);
  const row = before.find(({ id }) => id === moving.id);
  if (!row) return manifest;
  const siblings = reorderSiblings(before, row);
  const order = movedSiblingOrder(siblings, moving, target);
  if (!order) return manifest;

  const copy = { ...manifest };
  if (!applyStackOrder(copy, row.reorder, siblings, order)) return manifest;
  const after = buildLayerStack(copy);
  const arrived = reorderSiblings(after, row).map(({ id }) => id);
  const isAsPlanned =
    keepsPlaces(before, after) &&
    arrived.length === order.length &&
    arrived.every((id, place) => id === order[place]);
  return isAsPlanned ? copy : manifest;
}

/** The siblings' ids after the move; undefined when one of the two rows is not among them. */
export function movedSiblingOrder(
  siblings: readonly LayerStackRow[],
  moving: LayerStackRow,
  target: LayerStackRow,
): string[] | undefined {
  const ids = siblings.map(({ id }) => id);
  const from = ids.indexOf(moving.id);
  const to = ids.indexOf(target.id);
  return from < 0 || to < 0 ? undefined : ids.toSpliced(from, 1).toSpliced(to, 0, moving.id);
}

/** Whether every row is still there, in its group and its holder. */
function keepsPlaces(before: readonly LayerStackRow[], after: readonly LayerStackRow[]): boolean {
  const rows = new Map(after.map((row) => [row.id, row]));
  return (
    before.length === after.length &&
    before.every(({ id, group, parentId }) => {
      const row = rows.get(id);
      return row !== undefined && row.group === group && row.parentId === parentId;
    })
  );
}
