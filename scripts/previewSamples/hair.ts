/*
 * Paints the hair in two separate layers, so that a face can be drawn between them. The back layer
 * is one closed shape with negative depths; the front one is two locks that meet near the parting.
 * Each lock is filled with a gradient and then covered with thin strands, clipped to its shape.
 * Both layers go through the head's place, so they follow its pose.
 */
import { type Context, clipped, verticalGradient } from './brush';
import type { Head, SpacePoint } from './head';
import { blend, mirrored, smoothLine, smoothShape } from './paths';

/**
 * Six-digit colours, because drawStrands appends two more digits for the opacity.
 */
const hair = { light: '#a06a4f', middle: '#65392d', base: '#4f2c25', shade: '#2c1817' };

/**
 * The edges are matched by index: blend pairs outer[i] with inner[i], so both need the same number
 * of points in the same direction.
 */
interface Lock {
  readonly outer: readonly SpacePoint[];
  readonly inner: readonly SpacePoint[];
}

export function drawBackHair(context: Context, head: Head) {
  const outline = mirrored<SpacePoint>([
    [0, -1.74, -0.1],
    [0.62, -1.62, -0.1],
    [1.1, -1.15, -0.15],
    [1.26, -0.4, -0.2],
    [1.27, 0.4, -0.25],
    [1.36, 1.1, -0.2],
    [1.3, 1.72, -0.1],
    [0.95, 1.95, -0.2],
    [0.4, 1.8, -0.4],
    [0, 1.7, -0.4],
  ]).map(head.place);
  context.fillStyle = verticalGradient(context, head, -1.7, 2, [hair.base, hair.shade, hair.base]);
  context.fill(smoothShape(outline));
}

/** Both edges of the hair on each side of the parting, from the parting to the tips. */
const locks: readonly Lock[] = [
  {
    outer: [
      [0.2, -1.7, 0.4],
      [-0.3, -1.76, 0.35],
      [-0.82, -1.5, 0.2],
      [-1.17, -0.95, 0.05],
      [-1.28, -0.2, 0],
      [-1.3, 0.5, 0],
      [-1.42, 1.1, 0.05],
      [-1.36, 1.66, 0.1],
      [-1.16, 1.86, 0.12],
    ],
    inner: [
      [0.18, -1.36, 0.75],
      [-0.12, -1.14, 0.82],
      [-0.52, -0.86, 0.66],
      [-0.83, -0.45, 0.42],
      [-0.97, 0.05, 0.25],
      [-0.93, 0.58, 0.2],
      [-1.06, 1.08, 0.15],
      [-1.0, 1.5, 0.15],
      [-1.1, 1.84, 0.12],
    ],
  },
  {
    outer: [
      [0.16, -1.7, 0.4],
      [0.56, -1.67, 0.25],
      [0.98, -1.3, 0.1],
      [1.2, -0.75, 0.05],
      [1.28, -0.1, 0],
      [1.3, 0.55, 0],
      [1.44, 1.15, 0.05],
      [1.38, 1.64, 0.1],
      [1.18, 1.84, 0.12],
    ],
    inner: [
      [0.18, -1.36, 0.75],
      [0.42, -1.16, 0.72],
      [0.7, -0.84, 0.56],
      [0.91, -0.42, 0.36],
      [0.99, 0.08, 0.24],
      [0.94, 0.6, 0.2],
      [1.07, 1.1, 0.15],
      [1.02, 1.5, 0.15],
      [1.12, 1.82, 0.12],
    ],
  },
];

export function drawFrontHair(context: Context, head: Head) {
  for (const lock of locks) {
    // Down the outer edge and back up the inner one, which gives a single loop. The inner edge is
    // copied first because reverse changes an array in place, and drawStrands needs it in its own
    // order.
    const outline = [...lock.outer, ...[...lock.inner].reverse()];
    const path = smoothShape(outline.map(head.place));
    context.fillStyle = verticalGradient(context, head, -1.7, 1.8, [
      hair.base,
      hair.middle,
      hair.base,
      hair.middle,
    ]);
    context.fill(path);
    clipped(context, path, () => drawStrands(context, head, lock));
  }
}

function drawStrands(context: Context, { place, scale }: Head, { outer, inner }: Lock): void {
  const count = 34;
  context.lineCap = 'round';
  for (let strand = 0; strand <= count; strand += 1) {
    // Uneven, as hair falls.
    const part = (strand + 0.6 * Math.sin(strand * 2.4)) / count;
    // Strand 0 lies on the outer edge; strand 1 has part (1 + 0.6 * 0.675) / 34, about 0.041,
    // where even spacing would give 0.029.
    const line = blend(outer, inner, part).map(place);
    const isLight = Math.sin(strand * 1.7) > 0.45;
    context.strokeStyle = isLight ? `${hair.light}59` : `${hair.shade}40`;
    context.lineWidth = scale * (0.014 + 0.014 * Math.abs(Math.sin(strand * 3.1)));
    context.stroke(smoothLine(line));
  }
}
