import type { LayerStackRow } from './layerStackRow';

/** The number that cards and the top bar call a filter's layers. */
export function countTopLevelRows(rows: readonly LayerStackRow[]): number {
  return rows.filter(({ depth }) => depth === 0).length;
}
