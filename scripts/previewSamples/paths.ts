import type { PicturePoint } from './head';

/** A smooth closed outline through the points. */
export function smoothShape(points: readonly PicturePoint[]): Path2D {
  const path = curveThrough(points, (index) => (index + points.length) % points.length, 0);
  path.closePath();
  return path;
}

/** A smooth line through the points, from the first to the last. */
export function smoothLine(points: readonly PicturePoint[]): Path2D {
  const last = points.length - 1;
  return curveThrough(points, (index) => Math.min(last, Math.max(0, index)), 1);
}

/** Each piece leaves and arrives along the line between the point's neighbours. */
function curveThrough(
  points: readonly PicturePoint[],
  wrap: (index: number) => number,
  openEnds: 0 | 1,
): Path2D {
  const at = (index: number) => points[wrap(index)] ?? [0, 0];
  const path = new Path2D();
  path.moveTo(...at(0));
  for (let index = 0; index < points.length - openEnds; index += 1) {
    const [before, from, to, after] = [at(index - 1), at(index), at(index + 1), at(index + 2)];
    path.bezierCurveTo(
      from[0] + (to[0] - before[0]) / 6,
      from[1] + (to[1] - before[1]) / 6,
      to[0] - (after[0] - from[0]) / 6,
      to[1] - (after[1] - from[1]) / 6,
      ...to,
    );
  }
  return path;
}

type Coordinates = readonly [number, number, ...number[]];

/** The points and their mirror images, round the figure: for outlines given as their right half. */
export function mirrored<Point extends Coordinates>(points: readonly Point[]): Point[] {
  const others = points.filter(([x]) => x !== 0);
  return [...points, ...others.map(([x, ...rest]) => [-x, ...rest] as unknown as Point).reverse()];
}

/** Every point moved the given part of the way to its partner. */
export function blend<Point extends Coordinates>(
  from: readonly Point[],
  to: readonly Point[],
  part: number,
): Point[] {
  return from.map((point, index) => {
    const partner = to[index] ?? point;
    return point.map(
      (value, axis) => value + ((partner[axis] ?? value) - value) * part,
    ) as unknown as Point;
  });
}
