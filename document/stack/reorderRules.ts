/*
 * Decides whether one row may take another's place and which rows share an order with it. Both
 * answers rest on group, holder and reorder rule, so a permitted target is also among the moving
 * row's siblings. Checks run from the most specific reason to the most general, and the first that
 * applies is the one shown.
 */
import type { LayerStackRow, ReorderRule } from './layerStackRow';
import { stageGroups } from './stageGroups';

/** Why the row can't take the target's place; undefined when it can. */
export function reorderBlockReason(
  moving: LayerStackRow,
  target: LayerStackRow,
): string | undefined {
  if (moving.id === target.id) return undefined;
  // When both rows are fixed, the moving row's reason wins: the camera dropped on hair gets the
  // camera's words.
  if (moving.reorder.kind === 'fixed') return moving.reorder.reason;
  if (target.reorder.kind === 'fixed') return target.reorder.reason;
  if (moving.group !== target.group) {
    const stage = stageGroups.find(({ id }) => id === target.group)?.title.toLowerCase();
    return `The engine draws ${stage ?? 'that stage'} at a fixed point in the pipeline.`;
  }
  if (moving.parentId !== target.parentId) {
    return moving.parentId === undefined
      ? 'A layer cannot move inside another layer.'
      : 'An object stays inside the layer that holds it.';
  }
  return sameReorderScope(moving.reorder, target.reorder)
    ? undefined
    : 'These are different stages; the engine fixes the order between them.';
}

/**
 * Excludes the row itself, for which the reason above is undefined too.
 */
export function canReorder(moving: LayerStackRow, target: LayerStackRow): boolean {
  return moving.id !== target.id && reorderBlockReason(moving, target) === undefined;
}

/** Whether both rules rewrite the same order. */
export function sameReorderScope(a: ReorderRule, b: ReorderRule): boolean {
  // Equal kinds are not enough here: passes before and after the 3D stage are both passOrder but
  // are numbered separately.
  if (a.kind === 'passOrder' && b.kind === 'passOrder') return a.phase === b.phase;
  if (a.kind === 'renderOrder' && b.kind === 'renderOrder') return a.parentId === b.parentId;
  return a.kind === b.kind;
}

/** The rows that share one order with the given row, itself among them. */
export function reorderSiblings(
  rows: readonly LayerStackRow[],
  row: LayerStackRow,
): LayerStackRow[] {
  return rows.filter(
    ({ group, parentId, reorder }) =>
      group === row.group && parentId === row.parentId && sameReorderScope(reorder, row.reorder),
  );
}
