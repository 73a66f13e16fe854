/*
 * Pins exact results for snapping to a step grid, for tidying a number field's value and for
 * reading a number from typed text. toBe compares without tolerance, so floating-point noise such
 * as 0.8999999999999999 in place of 0.9 fails a row.
 */
import { expect, test } from 'vitest';
import { normaliseNumber, readLeadingNumber } from './numberEntry';
import { snapToStep } from './snapToStep';

// The grid starts at min, so 7 by 2 from 1 stays 7. The row with 2 clamps to 1.25, and rounding
// that to the step's single decimal would give 1.3, above max; the bounds' decimals count for that
// reason. The 1e-7 row takes the toFixed path, because "1e-7e7" is not a number.
test.each([
  [0.337, 0, 1, 0.01, 0.34],
  [7, 1, 10, 2, 7],
  [12, 0, 10, 1, 10],
  [0.37, 0, 1, 0.25, 0.25],
  [0.38, 0, 1, 0.25, 0.5],
  [1, 0, 1, 0.3, 0.9],
  [2, 0, 1.25, 0.5, 1.25],
  [0.25, 0.25, 2, 1, 0.25],
  [0, 1e-7, 1, 1e-7, 1e-7],
])('%d within %d and %d by %d gives %d', (value, min, max, step, snapped) => {
  expect(snapToStep(value, min, max, step)).toBe(snapped);
});

test.each([
  [1.23456, { step: 0.1 }, 1.23],
  [1.23456, { step: 0.001 }, 1.235],
  [1.005, { step: 5 }, 1.01],
  [7.5, { step: 0.1, max: 5 }, 5],
  [9, { step: 0.1, max: 0.3333 }, 0.3333],
])('a field makes %d %j into %d', (value, rules, normalised) => {
  expect(normaliseNumber(value, rules)).toBe(normalised);
});

// A comma counts as a decimal point in "1,5" but as a separator in "1, 2" and "1,2,3", which both
// give 1. Text without leading digits gives undefined, and so does "Infinity".
test.each([
  ['12.5 px', 12.5],
  [' -.5', -0.5],
  ['1e2', 100],
  ['1,5', 1.5],
  ['-,25 px', -0.25],
  ['1, 2', 1],
  ['1,2,3', 1],
  ['', undefined],
  ['-', undefined],
  ['abc', undefined],
  ['Infinity', undefined],
])('the typed text "%s" starts with the number %s', (text, number) => {
  expect(readLeadingNumber(text)).toBe(number);
});
