/*
 * Paints the colour texture for the head as seen straight from the front, on a canvas whose units
 * are the head's centimetres. Landmarks are used by their x and y alone, so features land where
 * the geometry has them. Layers go from the back to the front: skin, scalp, soft blushes, lips,
 * eyes and brows. The head's texture coordinates must span the same area as the canvas for the
 * features to fit.
 */
import { CanvasTexture, SRGBColorSpace, type Vector3 } from 'three';
import { LANDMARK_GROUPS } from '../../scene/geometry/faceLandmarks';
import type { Expression } from './expression';
import { type Eye, paintEye } from './eyes';
import { type LipColours, paintLips } from './lips';
import { seededRandom } from './random';

/** The part of the x-y plane that the picture on the skin covers, in centimetres. */
export const skinArea = { left: -9, bottom: -13, width: 18, height: 29 };
/**
 * Gives a texture of 1368 by 2204 pixels.
 */
const pixelsPerCentimetre = 76;

type Point = readonly [x: number, y: number];

/** How the person looks. */
export interface Looks {
  readonly skin: string;
  readonly lips: LipColours;
  readonly iris: Eye['iris'];
  /** The first is the scalp's. */
  readonly hair: readonly [string, string, string];
}

/** Paints the face from the front, as make-up follows its landmarks. */
export function paintSkin(
  landmarks: readonly Vector3[],
  { skin, lips, iris, hair }: Looks,
  expression: Expression,
): CanvasTexture<OffscreenCanvas> {
  const canvas = new OffscreenCanvas(
    skinArea.width * pixelsPerCentimetre,
    skinArea.height * pixelsPerCentimetre,
  );
  const paint = canvas.getContext('2d')!;
  // From here on, drawing is in centimetres with y upwards. The area's top left corner, (-9, 16),
  // falls on pixel (0, 0), and y = -13 falls on the bottom row's edge, 2204.
  paint.scale(pixelsPerCentimetre, -pixelsPerCentimetre);
  paint.translate(-skinArea.left, -skinArea.bottom - skinArea.height);
  const at = (index: number): Point => [landmarks[index]!.x, landmarks[index]!.y];
  const outline = (indices: readonly number[]) => indices.map(at);

  paint.fillStyle = skin;
  paint.fillRect(skinArea.left, skinArea.bottom, skinArea.width, skinArea.height);
  // Fades from skin to scalp between heights 9.4 and 11. The start is the scalp's own colour with
  // an alpha of 00 appended, so hair colours have to be written with six hex digits.
  const hairline = paint.createLinearGradient(0, 9.4, 0, 11);
  hairline.addColorStop(0, `${hair[0]}00`);
  hairline.addColorStop(1, hair[0]);
  paint.fillStyle = hairline;
  paint.fillRect(skinArea.left, 9.4, skinArea.width, 8);
  const glow = (x: number, y: number, radius: number, colour: string) => {
    const gradient = paint.createRadialGradient(x, y, 0, x, y, radius);
    gradient.addColorStop(0, colour);
    // Cuts off the two alpha digits and appends 00: the glow fades to nothing without a change of
    // hue. Colours passed in need the form #rrggbbaa.
    gradient.addColorStop(1, `${colour.slice(0, 7)}00`);
    paint.fillStyle = gradient;
    paint.fillRect(x - radius, y - radius, radius * 2, radius * 2);
  };
  for (const side of [-1, 1]) {
    glow(side * 4.9, -0.3, 2.9, '#ee7f7a3a');
    glow(side * 6.2, 1, 2.6, '#e98b7d33');
    glow(side * 3.3, 3.5, 2.3, '#b5685a55');
  }
  glow(0, -0.9, 1.9, '#ee8f8244');
  glow(0, -8.6, 2, '#e9988844');

  paintLips(
    paint,
    outline(LANDMARK_GROUPS.LIPS_OUTER),
    outline(LANDMARK_GROUPS.LIPS_INNER),
    lips,
    expression.open,
  );
  const { blink, gaze } = expression;
  // Side -1 is where x is negative; the corners of each eye are landmarks.
  paintEye(paint, { side: -1, outer: at(33), inner: at(133), iris, blink, gaze });
  paintEye(paint, { side: 1, outer: at(263), inner: at(362), iris, blink, gaze });
  // Turns the expression's brow value into centimetres: 1 lifts the brows by 0.45.
  paintBrows(paint, expression.brows * 0.45);

  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 8;
  return texture;
}

function paintBrows(paint: OffscreenCanvasRenderingContext2D, rise: number) {
  // The fixed seed gives the same hairs on every call, so brows do not flicker between pictures.
  // Each hair draws four numbers; another draw in between would change all hairs after it. The
  // second brow continues the sequence and is no mirror image.
  const random = seededRandom(4);
  paint.lineCap = 'round';
  for (const side of [-1, 1]) {
    for (let hair = 0; hair < 900; hair++) {
      const t = random();
      // Spread of the brow along t, from its inner to its outer end: about 0.19 at the start, 0.54
      // at t = 0.175, then narrowing to about 0.16.
      const thickness = 0.62 * (1 - t * 0.75) * Math.min(1, 0.3 + t * 4);
      const x = 1.5 + t * 4.5 + random() * 0.2;
      const y = 4.9 + rise + Math.sin(t * 2.3) * 0.85 - t * 0.2 + (random() - 0.5) * thickness;
      // Hairs point upwards at the inner end and slightly downwards at the outer one, from 0.34 to
      // -0.16.
      const lean = 0.34 - t * 0.5;
      paint.strokeStyle = random() < 0.5 ? '#5b322688' : '#40211c88';
      paint.lineWidth = 0.04;
      paint.beginPath();
      paint.moveTo(side * x, y);
      paint.lineTo(side * (x + 0.34), y + lean * 0.7);
      paint.stroke();
    }
  }
}
