import type { Landmarks } from '../../tracking/trackingMessages';

type Point = readonly [x: number, y: number];

/** An open right hand seen from its back, fingers up, as the artwork is laid out: landmark by landmark. */
const openHand: readonly Point[] = [
  ...([[0.5, 0.95]] as const),
  ...([
    [0.33, 0.86],
    [0.2, 0.74],
    [0.12, 0.63],
    [0.05, 0.54],
  ] as const),
  ...([
    [0.33, 0.52],
    [0.28, 0.35],
    [0.26, 0.24],
    [0.24, 0.14],
  ] as const),
  ...([
    [0.47, 0.49],
    [0.46, 0.3],
    [0.455, 0.18],
    [0.45, 0.07],
  ] as const),
  ...([
    [0.6, 0.52],
    [0.63, 0.35],
    [0.645, 0.24],
    [0.66, 0.14],
  ] as const),
  ...([
    [0.72, 0.59],
    [0.78, 0.46],
    [0.82, 0.37],
    [0.86, 0.29],
  ] as const),
];
const fingers = [1, 5, 9, 13, 17];
const palmRing = [0, 1, 2, 5, 9, 13, 17];
const jointsPerFinger = 4;
/** Both in lengths from the wrist to the middle knuckle. */
const fingerWidth = 0.2;
const palmMargin = 0.12;

/** Two rims along each finger, and the palm as a fan; x and y in turn. */
function outline(points: readonly Point[], spread: number): number[] {
  const palm = Math.hypot(points[9]![0] - points[0]![0], points[9]![1] - points[0]![1]);
  const places: number[] = [];
  for (const first of fingers) {
    for (let joint = first; joint < first + jointsPerFinger; joint += 1) {
      const isTip = joint === first + jointsPerFinger - 1;
      const [from, to] = isTip ? [joint - 1, joint] : [joint, joint + 1];
      const along = [points[to]![0] - points[from]![0], points[to]![1] - points[from]![1]];
      const length = Math.hypot(along[0]!, along[1]!) || 1;
      const half = (palm * fingerWidth * spread) / 2 / length;
      // The last joint lies inside the fingertip.
      const beyond = isTip ? (palm * 0.1) / length : 0;
      const [x, y] = [
        points[joint]![0] + along[0]! * beyond,
        points[joint]![1] + along[1]! * beyond,
      ];
      places.push(x - along[1]! * half, y + along[0]! * half);
      places.push(x + along[1]! * half, y - along[0]! * half);
    }
  }
  const middle = [0, 1].map(
    (axis) => palmRing.reduce((sum, at) => sum + points[at]![axis]!, 0) / palmRing.length,
  );
  places.push(...middle);
  for (const at of palmRing) {
    const away = [points[at]![0] - middle[0]!, points[at]![1] - middle[1]!];
    const grown = 1 + (palm * palmMargin * spread) / (Math.hypot(away[0]!, away[1]!) || 1);
    places.push(middle[0]! + away[0]! * grown, middle[1]! + away[1]! * grown);
  }
  return places;
}

const palmMiddle = fingers.length * jointsPerFinger * 2;

export const handTriangles: readonly number[] = [
  ...palmRing.flatMap((_, at) => [
    palmMiddle,
    palmMiddle + 1 + at,
    palmMiddle + 1 + ((at + 1) % palmRing.length),
  ]),
  ...fingers.flatMap((_, finger) =>
    Array.from({ length: jointsPerFinger - 1 }, (_, joint) => {
      const at = (finger * jointsPerFinger + joint) * 2;
      return [at, at + 1, at + 2, at + 1, at + 3, at + 2];
    }).flat(),
  ),
];

/** Where each corner finds its colour in the artwork. */
export const handArtworkPlaces = new Float32Array(outline(openHand, 1));

/** The corners in fractions of the picture, three numbers each. */
export function handCorners(points: Landmarks, aspect: number, spread: number): Float32Array {
  // Counted in heights of the picture, lengths are the same in all directions.
  const flat = openHand.map((_, at): Point => [points[at * 3]! * aspect, points[at * 3 + 1]!]);
  const places = outline(flat, spread);
  const corners = new Float32Array((places.length / 2) * 3);
  for (let at = 0; at < places.length / 2; at += 1) {
    corners.set([places[at * 2]! / aspect, places[at * 2 + 1]!], at * 3);
  }
  return corners;
}
