import { decimalsOf, roundToDecimals } from './snapToStep';

export interface NumberRules {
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

type PressedKey = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'altKey'>;

/** What an arrow key makes of the typed number, coarse with Shift and fine with Alt. */
export function numberAfterKey(
  typed: string,
  { key, shiftKey, altKey }: PressedKey,
  rules: NumberRules,
): number | undefined {
  if (key !== 'ArrowUp' && key !== 'ArrowDown') return undefined;
  const size = rules.step * (shiftKey ? 10 : altKey ? 0.1 : 1);
  return normaliseNumber(
    (readLeadingNumber(typed) ?? 0) + (key === 'ArrowUp' ? size : -size),
    rules,
  );
}

const decimalComma = /^(\s*[-+]?\d*),(?=\d+(?![\d.,]))/;

/**
 * The number that the text starts with, so that a typed unit does no harm. Many authors write its
 * decimals after a comma.
 */
export function readLeadingNumber(text: string): number | undefined {
  const number = Number.parseFloat(text.replace(decimalComma, '$1.'));
  return Number.isFinite(number) ? number : undefined;
}
