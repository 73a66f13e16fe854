/*
 * Answers questions of order for the layer list: which row a step swaps with, why a row cannot
 * move, and where each row stands among its siblings. It only reads the rows it is given.
 */
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { canReorder } from '../document/stack/reorderRules';

/** The row whose place this one takes when it moves a step; undefined at either end. */
export function stepTarget(
  rows: readonly LayerStackRow[],
  row: LayerStackRow,
  direction: -1 | 1,
): LayerStackRow | undefined {
  if (row.reorder.kind === 'fixed') return undefined;
  const place = rows.findIndex(({ id }) => id === row.id);
  const isTarget = (other: LayerStackRow) => canReorder(row, other);
  // The nearest allowed row wins, skipping those between. For a row not in the list, place is -1,
  // and the Math.max leaves nothing to search upwards.
  return direction < 0
    ? rows.slice(0, Math.max(place, 0)).findLast(isTarget)
    : rows.slice(place + 1).find(isTarget);
}

export function moveRefusalText({ reorder }: LayerStackRow): string {
  const reason =
    reorder.kind === 'fixed' ? reorder.reason : 'nothing else in this group shares its stage.';
  return `Can’t move: ${reason}`;
}

export interface TreePlace {
  readonly position: number;
  readonly count: number;
}

/** Where each row stands among those beside it. */
export function treePlaces(rows: readonly LayerStackRow[]): ReadonlyMap<string, TreePlace> {
  const counts = new Map<string, number>();
  const beside = ({ group, parentId }: LayerStackRow) => parentId ?? `in ${group}`;
  const positions = rows.map((row) => {
    const position = (counts.get(beside(row)) ?? 0) + 1;
    counts.set(beside(row), position);
    return position;
  });
  // Needs a second pass, as the counts are complete only after the first.
  return new Map(
    rows.map((row, index) => [
      row.id,
      { position: positions[index] ?? 0, count: counts.get(beside(row)) ?? 0 },
    ]),
  );
}
