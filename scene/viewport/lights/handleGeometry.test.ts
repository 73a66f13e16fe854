/*
 * Checks how a ray becomes a light's direction and how turning by degrees moves one, both rounded
 * to two decimals.
 */
import { Ray, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { turnDirection } from './handleGeometry';
import { pickHandleDirection } from './pickHandleDirection';

test.each([
  { from: 'outside', origin: [0, 0, 100], direction: [0, 0, -1], aimed: [0, 0, 1] },
  { from: 'within', origin: [0, 0, 10], direction: [0, 0, -1], aimed: [0, 0, -1] },
  { from: 'beside', origin: [50, 0, 100], direction: [0, 0, -1], aimed: [1, 0, 0] },
] as const)('a ray from $from the sphere aims a light', ({ origin, direction, aimed }) => {
  // The ray from beside passes the middle at [50, 0, 0], which becomes [1, 0, 0].
  const picked = pickHandleDirection(new Ray(new Vector3(...origin), new Vector3(...direction)));
  // Adding 0 turns -0 into 0, which toEqual tells apart.
  expect(picked.map((value) => value + 0)).toEqual(aimed);
});

test('a light turns around the head and up, but not over the top', () => {
  expect(turnDirection([0, 0, 2], 90, 0)).toEqual([1, 0, 0]);
  expect(turnDirection([0, 0, 2], -90, 45)).toEqual([-0.71, 0.71, 0]);
  // The height of 120 is cut to 85 degrees, whose cosine rounds to 0.09.
  expect(turnDirection([0, 0, 2], 0, 120)).toEqual([0, 1, 0.09]);
});
