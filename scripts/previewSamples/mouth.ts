/*
 * Paints the mouth from two numbers, smile and open, in layers: the dark inside, the teeth clipped
 * to it, the lips, the line between them and a small highlight. Corners, gap and edges are worked
 * out first in head units. The opening and both lips are then built from the same edge points, so
 * they move together. Later layers cover parts of earlier ones, so their order matters.
 */
import { blurred, type Context, clipped, ellipse } from './brush';
import type { Expression } from './expression';
import type { FacePoint, Head } from './head';
import { smoothLine, smoothShape } from './paths';

const lips = { light: '#d9807a', base: '#b9575a', shade: '#7d3038' };

export function drawMouth(context: Context, head: Head, { smile, open }: Expression): void {
  const { onFace, scale } = head;
  const cornerX = 0.3 + smile * 0.075 - open * 0.03;
  const cornerY = 0.86 - smile * 0.075;
  // An open of 1 without a smile gives 0.17, a full smile alone 0.035. The lower edge drops by the
  // whole gap in the middle and by 0.8 of it at the sides.
  const gap = open * 0.17 + smile * 0.035;
  const raise = (points: readonly FacePoint[]) => points.map(onFace);
  const upperEdge: readonly FacePoint[] = [
    [0.17, 0.835 - smile * 0.01, 0.07],
    [0, 0.865 - smile * 0.004, 0.1],
    [-0.17, 0.835 - smile * 0.01, 0.07],
  ];
  const lowerEdge: readonly FacePoint[] = [
    [-0.17, 0.845 + gap * 0.8, 0.07],
    [0, 0.87 + gap, 0.1],
    [0.17, 0.845 + gap * 0.8, 0.07],
  ];
  const right: FacePoint = [cornerX, cornerY, 0.01];
  const left: FacePoint = [-cornerX, cornerY, 0.01];

  // The upper edge runs right to left and the lower one left to right, so with the corners they
  // form one loop; reversing either would make the outline cross itself.
  const inside = smoothShape(raise([right, ...upperEdge, left, ...lowerEdge]));
  context.fillStyle = '#4b1a20';
  context.fill(inside);
  clipped(context, inside, () => drawTeeth(context, head, gap));

  const upperLip: readonly FacePoint[] = [
    right,
    [0.2, 0.785 - smile * 0.012, 0.07],
    [0.065, 0.755, 0.1],
    [0, 0.775, 0.1],
    [-0.065, 0.755, 0.1],
    [-0.2, 0.785 - smile * 0.012, 0.07],
    left,
    ...[...upperEdge].reverse(),
  ];
  const lowerLip: readonly FacePoint[] = [
    left,
    ...lowerEdge,
    right,
    [0.19, 0.945 + gap * 0.85 - smile * 0.02, 0.06],
    [0, 0.985 + gap * 0.95 - smile * 0.016, 0.08],
    [-0.19, 0.945 + gap * 0.85 - smile * 0.02, 0.06],
  ];
  context.fillStyle = lips.base;
  context.fill(smoothShape(raise(upperLip)));
  const [x, y] = onFace([0, 0.92 + gap, 0.1]);
  const shine = context.createRadialGradient(x, y, 0, x, y, scale * 0.3);
  shine.addColorStop(0, lips.light);
  shine.addColorStop(1, lips.base);
  context.fillStyle = shine;
  context.fill(smoothShape(raise(lowerLip)));

  context.strokeStyle = lips.shade;
  context.lineCap = 'round';
  context.lineWidth = scale * 0.014;
  context.stroke(smoothLine(raise([right, ...upperEdge, left])));
  blurred(context, scale * 0.015, () => {
    context.fillStyle = '#fff1ea66';
    ellipse(context, x - scale * 0.04, y + scale * 0.005, scale * 0.08, scale * 0.016);
  });
}

/**
 * The teeth drop by only 0.4 of the gap in the middle. At gap 0.17 they end at y 0.963 and the
 * lip's edge is at 1.04, so the dark inside shows between.
 */
function drawTeeth(context: Context, { onFace, scale }: Head, gap: number) {
  const teeth: readonly FacePoint[] = [
    [0.27, 0.78],
    [0, 0.8],
    [-0.27, 0.78],
    [-0.25, 0.87 + gap * 0.35],
    [0, 0.895 + gap * 0.4],
    [0.25, 0.87 + gap * 0.35],
  ];
  context.fillStyle = '#fbf3ea';
  context.fill(smoothShape(teeth.map(onFace)));
  blurred(context, scale * 0.02, () => {
    context.fillStyle = '#c8616a';
    const [x, y] = onFace([0, 0.93 + gap]);
    ellipse(context, x, y, scale * 0.15, scale * gap * 0.3);
  });
}
