import { Vector3 } from 'three';

/**
 * Fills the band between two closed loops, always across the shorter diagonal.
 * @param {readonly Vector3[]} points
 * @param {readonly number[]} outer
 * @param {readonly number[]} inner
 */
export function fillBand(points, outer, inner) {
  /** @type {(loop: readonly number[], step: number) => number} */
  const vertex = (loop, step) => loop[step % loop.length] ?? 0;
  /** @type {(a: number, b: number) => number} */
  const distance = (a, b) => points[a]?.distanceTo(points[b] ?? new Vector3()) ?? 0;
  const triangles = [];
  for (let o = 0, i = 0; o < outer.length || i < inner.length; ) {
    const [a, nextA] = [vertex(outer, o), vertex(outer, o + 1)];
    const [b, nextB] = [vertex(inner, i), vertex(inner, i + 1)];
    const goOuter =
      i === inner.length || (o < outer.length && distance(nextA, b) < distance(a, nextB));
    triangles.push(goOuter ? [a, nextA, b] : [a, nextB, b]);
    if (goOuter) o++;
    else i++;
  }
  return triangles;
}
