/*
 * Paints a mouth onto a canvas whose y axis points up, from an outer and an inner outline of
 * points. The lips are filled first as one soft shape, then the opening is cut over them with
 * tongue and teeth, and the line of the mouth comes last to cover the seam. Both outlines are
 * smoothed into closed curves the same way.
 */
import { MathUtils } from 'three';

type Point = readonly [x: number, y: number];
type Paint = OffscreenCanvasRenderingContext2D;

/** Upper lip, its lower edge, and the lower lip. */
export type LipColours = readonly [string, string, string];

/** `open` runs from 0 for a closed mouth to 1. The outlines start at a corner, the upper lip first. */
export function paintLips(
  paint: Paint,
  outer: readonly Point[],
  inner: readonly Point[],
  [upper, edge, lower]: LipColours,
  open: number,
) {
  const ys = outer.map(([, y]) => y);
  const [low, high] = [Math.min(...ys), Math.max(...ys)];
  paint.save();
  paint.filter = 'blur(5px)';
  const colour = paint.createLinearGradient(0, high, 0, low);
  colour.addColorStop(0, upper);
  colour.addColorStop(0.45, edge);
  colour.addColorStop(0.75, lower);
  colour.addColorStop(1, upper);
  paint.fillStyle = colour;
  paint.fill(smoothOutline(outer));

  // Each point moves from the line where the lips meet to its own lip's edge.
  const parted = Math.min(1, open * 4);
  const gap = inner.map(([x, y], i): Point => {
    // The point opposite on the other lip, as the outline starts at a corner: of 8 points, 1 pairs
    // with 7, while the corners 0 and 4 pair with themselves.
    const across = inner[(inner.length - i) % inner.length]![1];
    return [x, MathUtils.lerp((y + across) / 2, y, parted)];
  });
  const mouth = smoothOutline(gap);
  paint.filter = 'blur(2px)';
  // A closed mouth has both lips on one line, so there is no inside to paint.
  if (open > 0) paintInside(paint, mouth, gap);
  paint.strokeStyle = '#7d2733';
  paint.lineWidth = MathUtils.lerp(0.1, 0.05, parted);
  paint.stroke(mouth);
  paint.restore();
}

function paintInside(paint: Paint, mouth: Path2D, gap: readonly Point[]) {
  const ys = gap.map(([, y]) => y);
  const [bottom, top] = [Math.min(...ys), Math.max(...ys)];
  paint.save();
  paint.clip(mouth);
  paint.fillStyle = '#4a141c';
  paint.fillRect(-4, bottom - 1, 8, top - bottom + 2);
  paint.fillStyle = '#b0525a';
  paint.beginPath();
  // The tongue's centre lies below the opening, and the clip leaves only its upper part, at most
  // 0.5 high.
  paint.ellipse(0, bottom - 0.25, 1.3, 0.75, 0, 0, Math.PI * 2);
  paint.fill();

  paint.fillStyle = '#f4ece4';
  const edge = top - 0.72;
  paint.beginPath();
  paint.moveTo(-2.1, top + 1);
  paint.lineTo(-2.1, edge + 0.42);
  // The control point pulls the curve halfway, so the teeth end at `edge` + 0.05 in the middle and
  // at `edge` + 0.42 on the sides.
  paint.quadraticCurveTo(0, edge - 0.32, 2.1, edge + 0.42);
  paint.lineTo(2.1, top + 1);
  paint.fill();
  paint.strokeStyle = '#c9b4aa90';
  paint.lineWidth = 0.03;
  for (const x of [-1.65, -1.25, -0.8, 0, 0.8, 1.25, 1.65]) {
    paint.beginPath();
    paint.moveTo(x, top + 0.1);
    paint.lineTo(x, edge);
    paint.stroke();
  }
  // The upper lip's shadow on the teeth, which has faded out 0.4 below the top.
  const shade = paint.createLinearGradient(0, top, 0, top - 0.4);
  shade.addColorStop(0, '#4a141cb0');
  shade.addColorStop(1, '#4a141c00');
  paint.fillStyle = shade;
  paint.fillRect(-4, bottom - 1, 8, top - bottom + 2);
  paint.restore();
}

function smoothOutline(points: readonly Point[]): Path2D {
  // The points are control points and the curve passes through the middles between neighbours, so
  // it rounds off the corners and stays slightly inside them. The modulo leads the last point back
  // to the first.
  const middle = (a: Point, b: Point): Point => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
  const path = new Path2D();
  path.moveTo(...middle(points.at(-1)!, points[0]!));
  points.forEach((point, i) => {
    path.quadraticCurveTo(...point, ...middle(point, points[(i + 1) % points.length]!));
  });
  path.closePath();
  return path;
}
