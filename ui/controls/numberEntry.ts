import { decimalsOf, roundToDecimals } from './snapToStep';

interface NumberRules {
  readonly step: number;
  readonly min?: number;
  readonly max?: number;
}

/** The number within the bounds, with at least two decimals kept. */
export function normaliseNumber(value: number, { step, min, max }: NumberRules): number {
  const clamped = Math.min(Math.max(value, min ?? -Infinity), max ?? Infinity);
  const decimals = [step, min ?? 0, max ?? 0].map(decimalsOf);
  return roundToDecimals(clamped, Math.max(2, ...decimals));
}

/** The number that the text starts with, so that a typed unit does no harm. */
export function readLeadingNumber(text: string): number | undefined {
  const number = Number.parseFloat(text);
  return Number.isFinite(number) ? number : undefined;
}
