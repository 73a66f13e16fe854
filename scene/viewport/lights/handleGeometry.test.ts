import { expect, test } from 'vitest';
import { pickHandleDirection } from './handleGeometry';

test.each([
  { from: 'outside', origin: [0, 0, 100], direction: [0, 0, -1], aimed: [0, 0, 1] },
  { from: 'within', origin: [0, 0, 10], direction: [0, 0, -1], aimed: [0, 0, -1] },
  { from: 'beside', origin: [50, 0, 100], direction: [0, 0, -1], aimed: [1, 0, 0] },
] as const)('a ray from $from the sphere aims a light', ({ origin, direction, aimed }) => {
  const picked = pickHandleDirection({ origin, direction });
  expect(picked.map((value) => value + 0)).toEqual(aimed);
});
