/*
 * Checks the arithmetic behind the dialog: range limits, frame dimensions and the wording of
 * sizes. The limit of 120 frames shows through the expected numbers.
 */
import { expect, test } from 'vitest';
import { sequenceFrameSize } from '../media/sequenceFrameSize';
import {
  fitRange,
  formatByteSize,
  frameCount,
  initialRange,
  moveEnd,
  moveStart,
  rangeSeconds,
} from './videoImportPlan';

test('the range keeps within what the most frames cover, and start before end', () => {
  expect([initialRange(10), initialRange(2)].map(rangeSeconds)).toEqual([4, 2]);
  const tenSeconds = { start: 0, end: 10 };
  // 10 seconds at 12 fps are exactly 120 frames, so the very same object comes back.
  expect(fitRange(tenSeconds, 12, 60)).toBe(tenSeconds);
  const shortened = fitRange(tenSeconds, 24, 60);
  expect(shortened.end).toBe(5);
  // The range stays at 5 seconds when the rate drops, giving 5 × 8 = 40 frames.
  expect(frameCount(fitRange(shortened, 8, 60), 8)).toBe(40);
  expect(moveStart({ start: 0, end: 3 }, 3.5, 10)).toEqual({ start: 3.5, end: 3.6 });
  expect(moveStart({ start: 0, end: 3 }, 10, 10)).toEqual({ start: 10, end: 10 });
  expect(moveEnd({ start: 2, end: 3 }, 1)).toEqual({ start: 0.9, end: 1 });
  expect(moveEnd({ start: 0, end: 3 }, 0)).toEqual({ start: 0, end: 0 });
});

// The lines apply to the shorter side, small clips are not enlarged, and odd sides go up to even
// ones.
test.each([
  [1080, 1920, 720, '720×1280'],
  [1920, 1080, 720, '1280×720'],
  [400, 300, 720, '400×300'],
  [641, 1, null, '642×2'],
])('a clip of %i×%i at %s lines has frames of %s', (width, height, lines, size) => {
  const frame = sequenceFrameSize({ width, height }, lines);
  expect(`${frame.width}×${frame.height}`).toBe(size);
});

test('sizes are as round as estimates can be', () => {
  const sizes = [1, 1_500_000, 12_345_678].map(formatByteSize);
  expect(sizes).toEqual(['1 KB', '1.4 MB', '12 MB']);
});
