/*
 * Feeds DrawingPace made-up drawing times and checks that its scale settles, stays put and
 * recovers.
 */
import { expect, test } from 'vitest';
import { DrawingPace } from './drawingPace';

test.each([
  ['a fast computer', 20, 1],
  ['a slower one', 70, 0.75],
  ['one without a graphics card', 200, 0.35],
  ['a filter that is too much for any size', 5000, 0.35],
])('%s gets a size soon, and keeps it', (_, fullSizeMs, expected) => {
  const pace = new DrawingPace();
  const scales = Array.from({ length: 30 }, () => {
    // The time is made to grow with the area: 70 ms at full size becomes 39.4 ms at 0.75, which is
    // within the 45 ms limit.
    pace.note(fullSizeMs * pace.scale ** 2, pace.scale);
    return pace.scale;
  });
  expect(new Set(scales.slice(3))).toEqual(new Set([expected]));
});

test('the size grows again when the filter gets lighter, but not by pictures of another size', () => {
  const pace = new DrawingPace();
  for (let i = 0; i < 3; i += 1) pace.note(400, 1);
  for (let i = 0; i < 9; i += 1) pace.note(1, 1);
  expect(pace.scale).toBe(0.35);
  // 1 ms at 0.35 means about 8.2 ms at full size, below the 27 ms that growing demands.
  for (let i = 0; i < 3; i += 1) pace.note(1, 0.35);
  expect(pace.scale).toBe(1);
});
