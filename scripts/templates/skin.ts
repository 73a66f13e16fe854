import { CanvasTexture, SRGBColorSpace, type Vector3 } from 'three';
import { LANDMARK_GROUPS } from '../../scene/geometry/faceLandmarks';
import { seededRandom } from './random';

/** The part of the x-y plane that the picture on the skin covers, in centimetres. */
export const skinArea = { left: -9, bottom: -11, width: 18, height: 27 };
const pixelsPerCentimetre = 76;

type Point = readonly [x: number, y: number];

export interface SkinPaint {
  readonly skin: string;
  /** Upper lip, its lower edge, and the lower lip. */
  readonly lips: readonly [string, string, string];
  readonly scalp: string;
  readonly eyesClosed: boolean;
}

/** Paints the face from the front, as make-up follows its landmarks. */
export function paintSkin(
  landmarks: readonly Vector3[],
  colours: SkinPaint,
): CanvasTexture<OffscreenCanvas> {
  const { skin, lips, scalp, eyesClosed } = colours;
  const canvas = new OffscreenCanvas(
    skinArea.width * pixelsPerCentimetre,
    skinArea.height * pixelsPerCentimetre,
  );
  const paint = canvas.getContext('2d')!;
  paint.scale(pixelsPerCentimetre, -pixelsPerCentimetre);
  paint.translate(-skinArea.left, -skinArea.bottom - skinArea.height);
  const at = (index: number): Point => [landmarks[index]!.x, landmarks[index]!.y];
  const outline = (indices: readonly number[]) => indices.map(at);

  paint.fillStyle = skin;
  paint.fillRect(skinArea.left, skinArea.bottom, skinArea.width, skinArea.height);
  const hairline = paint.createLinearGradient(0, 9.4, 0, 11);
  hairline.addColorStop(0, `${scalp}00`);
  hairline.addColorStop(1, scalp);
  paint.fillStyle = hairline;
  paint.fillRect(skinArea.left, 9.4, skinArea.width, 8);
  const glow = (x: number, y: number, radius: number, colour: string) => {
    const gradient = paint.createRadialGradient(x, y, 0, x, y, radius);
    gradient.addColorStop(0, colour);
    gradient.addColorStop(1, `${colour.slice(0, 7)}00`);
    paint.fillStyle = gradient;
    paint.fillRect(x - radius, y - radius, radius * 2, radius * 2);
  };
  for (const side of [-1, 1]) {
    glow(side * 4.9, -0.3, 2.9, '#ee7f7a50');
    glow(side * 6.2, 1, 2.6, '#e98b7d44');
    glow(side * 3.3, 3.5, 2.3, '#b5685a55');
  }
  glow(0, -0.9, 1.9, '#ee8f8244');
  glow(0, -8.6, 2, '#e9988844');

  paintLips(paint, outline(LANDMARK_GROUPS.LIPS_OUTER), outline(LANDMARK_GROUPS.LIPS_INNER), lips);
  for (const side of [-1, 1]) {
    const eye = side < 0 ? [33, 133, 159, 145] : [263, 362, 386, 374];
    const [outer, inner, top, bottom] = outline(eye) as [Point, Point, Point, Point];
    paintEye(paint, { side, outer, inner, top, bottom, isClosed: eyesClosed });
  }
  paintBrows(paint);

  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 8;
  return texture;
}

function trace(paint: OffscreenCanvasRenderingContext2D, points: readonly Point[]) {
  const middle = (a: Point, b: Point): Point => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
  paint.beginPath();
  paint.moveTo(...middle(points.at(-1)!, points[0]!));
  points.forEach((point, i) => {
    paint.quadraticCurveTo(...point, ...middle(point, points[(i + 1) % points.length]!));
  });
  paint.closePath();
}

function paintLips(
  paint: OffscreenCanvasRenderingContext2D,
  outer: readonly Point[],
  inner: readonly Point[],
  [upper, edge, lower]: SkinPaint['lips'],
) {
  const ys = outer.map(([, y]) => y);
  const [low, high] = [Math.min(...ys), Math.max(...ys)];
  paint.save();
  paint.filter = 'blur(5px)';
  trace(paint, outer);
  const colour = paint.createLinearGradient(0, high, 0, low);
  colour.addColorStop(0, upper);
  colour.addColorStop(0.45, edge);
  colour.addColorStop(0.75, lower);
  colour.addColorStop(1, upper);
  paint.fillStyle = colour;
  paint.fill();
  paint.filter = 'blur(3px)';
  // The upper inner edge runs back from the lower one's end: together they are the closed mouth.
  const corner = inner.length / 2;
  const closed = Array.from({ length: corner + 1 }, (_, i): Point => {
    const [a, b] = [inner[i]!, inner[(inner.length - i) % inner.length]!];
    return [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
  });
  paint.strokeStyle = '#7d2733';
  paint.lineWidth = 0.11;
  paint.lineCap = 'round';
  paint.beginPath();
  for (const point of closed) paint.lineTo(...point);
  paint.stroke();
  paint.restore();
}

interface PaintedEye {
  readonly side: number;
  readonly outer: Point;
  readonly inner: Point;
  readonly top: Point;
  readonly bottom: Point;
  readonly isClosed: boolean;
}

function paintEye(paint: OffscreenCanvasRenderingContext2D, eye: PaintedEye) {
  const { side, outer, inner } = eye;
  const centre: Point = [(outer[0] + inner[0]) / 2, (outer[1] + inner[1]) / 2];
  const halfWidth = (Math.abs(outer[0] - inner[0]) / 2) * 1.27;
  // Drawn in a frame of its own: x from the nose outwards, y up, one eye wide.
  paint.save();
  paint.translate(...centre);
  paint.scale(side * halfWidth, halfWidth);
  paint.lineCap = 'round';
  if (eye.isClosed) paintClosedEye(paint);
  else paintOpenEye(paint, side);
  paint.restore();
}

const upperLid = (paint: OffscreenCanvasRenderingContext2D) =>
  paint.bezierCurveTo(-0.62, 0.5, 0.42, 0.86, 1, 0.16);

function paintOpenEye(paint: OffscreenCanvasRenderingContext2D, side: number) {
  const opening = new Path2D('M-1 -0.1 C-0.62 0.5 0.42 0.86 1 0.16 C0.6 -0.42 -0.4 -0.56 -1 -0.1Z');
  paint.save();
  paint.filter = 'blur(6px)';
  paint.strokeStyle = '#8a4a3f';
  paint.lineWidth = 0.13;
  paint.stroke(opening);
  paint.restore();

  paint.save();
  paint.clip(opening);
  paint.fillStyle = '#f7f0ec';
  paint.fillRect(-1.2, -1, 2.4, 2);
  const iris = paint.createRadialGradient(0, 0.07, 0.1, 0, 0.07, 0.47);
  iris.addColorStop(0, '#8fd0a8');
  iris.addColorStop(0.5, '#4d9c83');
  iris.addColorStop(0.85, '#1f5a57');
  iris.addColorStop(1, '#12302f');
  paint.fillStyle = iris;
  paint.beginPath();
  paint.arc(0, 0.07, 0.46, 0, Math.PI * 2);
  paint.fill();
  paint.strokeStyle = '#c9f0d255';
  paint.lineWidth = 0.012;
  for (let ray = 0; ray < 40; ray++) {
    const angle = (ray / 40) * Math.PI * 2;
    paint.beginPath();
    paint.moveTo(Math.cos(angle) * 0.2, 0.07 + Math.sin(angle) * 0.2);
    paint.lineTo(Math.cos(angle) * 0.39, 0.07 + Math.sin(angle) * 0.39);
    paint.stroke();
  }
  paint.fillStyle = '#0c1214';
  paint.beginPath();
  paint.arc(0, 0.07, 0.2, 0, Math.PI * 2);
  paint.fill();
  const shade = paint.createLinearGradient(0, 0.6, 0, 0.05);
  shade.addColorStop(0, '#3a1c18cc');
  shade.addColorStop(1, '#3a1c1800');
  paint.fillStyle = shade;
  paint.fillRect(-1.2, 0, 2.4, 1);
  // The light stands at the same side of both eyes.
  paint.fillStyle = '#fff';
  paint.beginPath();
  paint.arc(-side * 0.17, 0.24, 0.1, 0, Math.PI * 2);
  paint.arc(side * 0.17, -0.1, 0.05, 0, Math.PI * 2);
  paint.fill();
  paint.restore();

  paint.strokeStyle = '#2a1512';
  paint.lineWidth = 0.11;
  paint.beginPath();
  paint.moveTo(-1, -0.1);
  upperLid(paint);
  paint.lineTo(1.2, 0.36);
  paint.stroke();
  for (let lash = 0; lash <= 26; lash++) {
    const place = lash / 26;
    const [x, y] = onUpperLid(0.2 + place * 0.8);
    paint.lineWidth = 0.04;
    paint.beginPath();
    paint.moveTo(x, y);
    paint.quadraticCurveTo(x + 0.02, y + 0.08, x - 0.06 + place * 0.32, y + 0.1 + place * 0.1);
    paint.stroke();
  }
  paint.strokeStyle = '#8a4a3f99';
  paint.lineWidth = 0.045;
  paint.beginPath();
  paint.moveTo(-0.9, 0.24);
  paint.bezierCurveTo(-0.5, 0.72, 0.45, 1.06, 1.05, 0.46);
  paint.stroke();
}

function onUpperLid(t: number): Point {
  const weights = [(1 - t) ** 3, 3 * t * (1 - t) ** 2, 3 * t * t * (1 - t), t ** 3];
  const sum = (values: readonly number[]) =>
    values.reduce((total, value, i) => total + value * weights[i]!, 0);
  return [sum([-1, -0.62, 0.42, 1]), sum([-0.1, 0.5, 0.86, 0.16])];
}

function paintClosedEye(paint: OffscreenCanvasRenderingContext2D) {
  paint.save();
  paint.filter = 'blur(8px)';
  paint.fillStyle = '#c07a6c88';
  paint.beginPath();
  paint.ellipse(0, 0.1, 1, 0.45, 0, 0, Math.PI * 2);
  paint.fill();
  paint.restore();
  paint.strokeStyle = '#2a1512';
  paint.lineWidth = 0.1;
  paint.beginPath();
  paint.moveTo(-0.98, -0.08);
  paint.bezierCurveTo(-0.5, -0.46, 0.5, -0.46, 1.05, 0.04);
  paint.stroke();
  paint.lineWidth = 0.045;
  for (let lash = 0; lash <= 10; lash++) {
    const x = -0.75 + lash * 0.17;
    const y = -0.35 + x * x * 0.36;
    paint.beginPath();
    paint.moveTo(x, y);
    paint.quadraticCurveTo(x + 0.02, y - 0.12, x + 0.02 + lash * 0.018, y - 0.22);
    paint.stroke();
  }
}

function paintBrows(paint: OffscreenCanvasRenderingContext2D) {
  const random = seededRandom(4);
  paint.lineCap = 'round';
  for (const side of [-1, 1]) {
    for (let hair = 0; hair < 900; hair++) {
      const t = random();
      const thickness = 0.62 * (1 - t * 0.75) * Math.min(1, 0.45 + t * 5);
      const x = 1.55 + t * 4.5;
      const y = 4.9 + Math.sin(t * 2.3) * 0.85 - t * 0.2 + (random() - 0.5) * thickness;
      const lean = 0.34 - t * 0.5;
      paint.strokeStyle = random() < 0.5 ? '#5b3226aa' : '#40211caa';
      paint.lineWidth = 0.045;
      paint.beginPath();
      paint.moveTo(side * x, y);
      paint.lineTo(side * (x + 0.34), y + lean * 0.7);
      paint.stroke();
    }
  }
}
