/*
 * Paints one eye of a portrait from its two corners, its iris colours and how far it is shut.
 * paintEye sets up a mirrored frame measured in half eyes, and the helpers draw in it, so their
 * numbers mean nothing outside. The layers go from back to front: shade around the eye, eyeball,
 * lid line, lashes. Blinking moves the upper lid alone; the lower one stays.
 */
import { MathUtils } from 'three';
import type { Expression } from './expression';
import { seededRandom } from './random';

type Point = readonly [x: number, y: number];
type Paint = OffscreenCanvasRenderingContext2D;

export interface Eye extends Pick<Expression, 'blink' | 'gaze'> {
  /** -1 at the picture's left, 1 at its right. */
  readonly side: number;
  readonly outer: Point;
  readonly inner: Point;
  /** From the pupil outwards. */
  readonly iris: readonly [string, string, string];
}

/** The upper lid's ends and, for an open and a shut eye, the points that bend it. */
const corners: readonly [Point, Point] = [
  [-1, -0.1],
  [1, 0.16],
];
const openLid: readonly [Point, Point] = [
  [-0.62, 0.46],
  [0.42, 0.78],
];
const shutLid: readonly [Point, Point] = [
  [-0.45, -0.5],
  [0.55, -0.4],
];
/**
 * Continues the upper lid's path from its outer end back to the inner one, so its last point has
 * to equal the first of `corners`.
 */
const lowerLid = 'C0.6 -0.42 -0.4 -0.56 -1 -0.1Z';
const irisHeight = 0.08;

/** Drawn in a frame of its own: x from the nose outwards, y up, half an eye wide. */
export function paintEye(paint: Paint, eye: Eye) {
  const { side, outer, inner, blink } = eye;
  // Only the horizontal distance counts: corners at 100 and 160 give 30 × 1.27 = 38.1 for one
  // unit.
  const halfWidth = (Math.abs(outer[0] - inner[0]) / 2) * 1.27;
  // Half shut, the outer bending point is at y = (0.78 - 0.4) / 2 = 0.19. Fully shut, the curve
  // lies close to the lower lid and hardly any opening is left.
  const bend = openLid.map((point, i): Point => {
    const shut = shutLid[i]!;
    return [MathUtils.lerp(point[0], shut[0], blink), MathUtils.lerp(point[1], shut[1], blink)];
  });
  const lid = [corners[0], ...bend, corners[1]];
  const lidText = `M${lid[0]} C${lid[1]} ${lid[2]} ${lid[3]}`;

  paint.save();
  paint.translate((outer[0] + inner[0]) / 2, (outer[1] + inner[1]) / 2);
  // A negative `side` mirrors x. The y scale stays positive, so the caller's frame must already
  // point up.
  paint.scale(side * halfWidth, halfWidth);
  paint.lineCap = 'round';
  // Built from the open lid whatever `blink` is, so the shade stays put while the lid moves.
  paintSocket(paint, new Path2D(`M${corners[0]} C${openLid.join(' ')} ${corners[1]} ${lowerLid}`));
  paint.save();
  paint.clip(new Path2D(`${lidText} ${lowerLid}`));
  paintEyeball(paint, eye, bend[1]![1]);
  paint.restore();
  paint.strokeStyle = '#2a1512';
  paint.lineWidth = 0.075;
  paint.stroke(new Path2D(lidText));
  paintLashes(paint, lid, blink);
  paint.restore();
}

/** The lid's skin, its crease and the soft shade around the eye. */
function paintSocket(paint: Paint, opening: Path2D) {
  paint.save();
  // The blur counts in canvas pixels, unlike the line widths, which are in half eyes.
  paint.filter = 'blur(7px)';
  paint.strokeStyle = '#8a4a3fb0';
  paint.lineWidth = 0.12;
  paint.stroke(opening);
  paint.fillStyle = '#c98a77';
  paint.fill(opening);
  paint.filter = 'blur(2px)';
  paint.strokeStyle = '#8a4a3f90';
  paint.lineWidth = 0.045;
  paint.stroke(new Path2D('M-0.9 0.2 C-0.5 0.64 0.45 0.96 1.05 0.42'));
  paint.restore();
}

/**
 * Fills more than the opening and relies on the clip that paintEye has set.
 */
function paintEyeball(paint: Paint, { side, gaze, iris }: Eye, lidHeight: number) {
  const white = paint.createRadialGradient(0, 0, 0.2, 0, 0, 1.05);
  white.addColorStop(0, '#f6efea');
  white.addColorStop(1, '#cfb5ab');
  paint.fillStyle = white;
  paint.fillRect(-1.2, -1, 2.4, 2);

  paint.save();
  // Multiplying by `side` undoes the mirroring, so that both eyes look the same way in the
  // picture.
  paint.translate(side * gaze * 0.3, irisHeight);
  const colour = paint.createRadialGradient(0, -0.1, 0.08, 0, 0, 0.45);
  colour.addColorStop(0, iris[0]);
  colour.addColorStop(0.55, iris[1]);
  colour.addColorStop(0.88, iris[2]);
  // Appends an alpha of zero to fade the rim, which needs the colour as six hex digits.
  colour.addColorStop(1, `${iris[2]}00`);
  const disc = (x: number, y: number, radius: number, fill: string | CanvasGradient) => {
    paint.fillStyle = fill;
    paint.beginPath();
    paint.arc(x, y, radius, 0, Math.PI * 2);
    paint.fill();
  };
  disc(0, 0, 0.45, colour);
  disc(0, 0, 0.19, '#0d0a0b');
  // The light stands at the same side of both eyes.
  disc(-side * 0.15, 0.16, 0.085, '#ffffffee');
  disc(side * 0.16, -0.17, 0.045, '#ffffff70');
  paint.restore();

  // Hangs from the lid: 0.78 for an open eye puts it from 0.624 down to 0.124.
  const shade = paint.createLinearGradient(0, lidHeight * 0.8, 0, lidHeight * 0.8 - 0.5);
  shade.addColorStop(0, '#3a1c18c0');
  shade.addColorStop(1, '#3a1c1800');
  paint.fillStyle = shade;
  paint.fillRect(-1.2, -1, 2.4, 2);
}

/** They point up from an open eye and down from a shut one. */
function paintLashes(paint: Paint, lid: readonly Point[], blink: number) {
  const random = seededRandom(7);
  paint.lineWidth = 0.022;
  for (let lash = 0; lash <= 44; lash++) {
    // Starts at 0.12 to leave the corner by the nose bare; lashes grow longer outwards.
    const t = 0.12 + (lash / 44) * 0.88;
    const [x, y] = pointOn(lid, t);
    const length = (0.07 + t * 0.13) * (0.7 + random() * 0.5);
    const lean = (t - 0.35) * 0.3 + (random() - 0.5) * 0.05;
    // The factor goes from 1 when open to -0.9 when shut, passing zero a little after half.
    const rise = length * (1 - blink * 1.9);
    paint.beginPath();
    paint.moveTo(x, y);
    paint.quadraticCurveTo(x + lean * 0.2, y + rise * 0.5, x + lean, y + rise);
    paint.stroke();
  }
}

/**
 * A cubic Bézier curve, so `curve` must hold four points. The weights add up to 1; at t = 0.5 they
 * are 0.125, 0.375, 0.375 and 0.125.
 */
function pointOn(curve: readonly Point[], t: number): Point {
  const weights = [(1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3];
  const along = (axis: 0 | 1) =>
    curve.reduce((sum, point, i) => sum + point[axis] * weights[i]!, 0);
  return [along(0), along(1)];
}
