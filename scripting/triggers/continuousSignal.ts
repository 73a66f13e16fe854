import { clampFinite } from '../../base/json';

export function clampSignal(value: number): number {
  return clampFinite(value, 0, 1);
}

/** What a continuous binding makes of a signal; without a range to map it is a plain switch. */
export function mapContinuousSignal(lo: number, hi: number, value: number): number {
  if (hi <= lo) return value >= hi ? 1 : 0;
  const t = clampSignal((value - lo) / (hi - lo));
  return t * t * (3 - 2 * t);
}
