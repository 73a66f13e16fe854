/** @typedef {[number, number]} Point */

/**
 * A smooth line through the points.
 * @param {readonly Point[]} points
 */
export function smoothPath(points, isClosed = true) {
  const path = new Path2D();
  const count = points.length;
  const at = (index) =>
    isClosed
      ? points[(index + count) % count]
      : points[Math.min(count - 1, Math.max(0, index))];
  path.moveTo(...at(0));
  for (let index = 0; index < (isClosed ? count : count - 1); index += 1) {
    const [before, from, to, after] = [at(index - 1), at(index), at(index + 1), at(index + 2)];
    path.bezierCurveTo(
      from[0] + (to[0] - before[0]) / 6,
      from[1] + (to[1] - before[1]) / 6,
      to[0] - (after[0] - from[0]) / 6,
      to[1] - (after[1] - from[1]) / 6,
      to[0],
      to[1],
    );
  }
  if (isClosed) path.closePath();
  return path;
}

/** The points and their mirror images, round the figure: for outlines given as their right half. */
export const mirrored = (points) => [
  ...points,
  ...points
    .filter(([x]) => x !== 0)
    .map(([x, ...rest]) => [-x, ...rest])
    .reverse(),
];

/** Every point moved the given part of the way to its partner. */
export const blend = (from, to, part) =>
  from.map((point, index) => point.map((value, axis) => value + (to[index][axis] - value) * part));
