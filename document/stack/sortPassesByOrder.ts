/*
 * Puts the chain's passes in running order while remembering where each stands in the manifest, so
 * that paths can still be built after sorting.
 */
import { asList, asObject, finiteOr, stringOr } from '../../base/json';
import type { ChainPass, FilterManifest } from '../filterManifest';

export interface SortedPass {
  readonly pass: ChainPass;
  /** Its place in the manifest's list. */
  readonly index: number;
}

/** The chain's passes as the engine runs them. */
export function sortPassesByOrder(manifest: FilterManifest): SortedPass[] {
  // The index is taken before the sort, and `map` makes a new array, so the manifest keeps its
  // order. Orders 1, none, 1 with ids `b`, `c`, `a` give `c`, `a`, `b`.
  return asList(asObject(manifest.chain).passes)
    .map((pass, index) => ({ pass: asObject(pass) as ChainPass, index }))
    .sort(
      (a, b) =>
        finiteOr(a.pass.order, 0) - finiteOr(b.pass.order, 0) ||
        compareText(stringOr(a.pass.id), stringOr(b.pass.id)),
    );
}

/**
 * Compares by code units rather than by locale, so ties sort the same on every machine.
 */
function compareText(a: string, b: string): number {
  return a === b ? 0 : a < b ? -1 : 1;
}
