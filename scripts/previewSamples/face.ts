/*
 * Paints the front of the head on a canvas, back to front: a gradient-filled outline, then soft
 * shading, the nose, eyes, brows and mouth. Coordinates are in head units and become pixels
 * through the head's place and onFace, so the drawing turns with the pose. Lengths such as line
 * widths and blur radii are multiplied by scale instead. The features are drawn inside one clip to
 * the outline, so they cannot spill past the edge of the face.
 */
import { blurred, type Context, clipped, ellipse } from './brush';
import { type Expression, sides } from './expression';
import { drawBrow, drawEye } from './eyes';
import type { FacePoint, Head, SpacePoint } from './head';
import { drawMouth } from './mouth';
import { mirrored, smoothLine, smoothShape } from './paths';
import { skin } from './skin';

/**
 * The right half from forehead to chin, with explicit depths for place. The two points with x 0
 * are not doubled by mirrored, so 9 points become 16 and the closed curve has no repeated point at
 * its top or chin.
 */
const faceOutline = mirrored<SpacePoint>([
  [0, -1.3, 0.55],
  [0.5, -1.2, 0.4],
  [0.86, -0.78, 0.2],
  [0.97, -0.2, 0.12],
  [0.94, 0.3, 0.14],
  [0.85, 0.74, 0.24],
  [0.64, 1.1, 0.4],
  [0.32, 1.34, 0.58],
  [0, 1.41, 0.66],
]);

/**
 * Runs from the right cheek over the forehead to the left temple. The right end reaches down to y
 * 0.5 while the left stops at -0.2, so the right side is shaded further down.
 */
const hairline: readonly SpacePoint[] = [
  [0.97, 0.5, 0.2],
  [0.99, -0.2, 0.15],
  [0.86, -0.82, 0.2],
  [0.4, -1.2, 0.4],
  [-0.4, -1.2, 0.4],
  [-0.86, -0.82, 0.2],
  [-0.99, -0.2, 0.15],
];

export function drawFace(context: Context, head: Head, expression: Expression) {
  const { place, onFace, scale } = head;
  const outline = smoothShape(faceOutline.map(place));
  const [lightX, lightY] = onFace([-0.3, -0.35]);
  const tone = context.createRadialGradient(lightX, lightY, 0, lightX, lightY, scale * 2.1);
  tone.addColorStop(0, skin.light);
  tone.addColorStop(0.5, skin.base);
  tone.addColorStop(0.95, skin.shade);
  context.fillStyle = tone;
  context.fill(outline);
  clipped(context, outline, () => {
    drawFaceShades(context, head, expression);
    drawNose(context, head);
    for (const side of sides) {
      drawEye(context, head, expression, side);
      drawBrow(context, head, expression, side);
    }
    drawMouth(context, head, expression);
  });
}

function drawFaceShades(context: Context, { onFace, place, scale }: Head, { smile }: Expression) {
  // Only the centre goes through onFace; the ellipse stays upright on the canvas, with its radius
  // in head units times scale. A tall of 0.5 makes it half as high as it is wide.
  const spot = (point: FacePoint, radius: number, colour: string, tall = 1) => {
    const [x, y] = onFace(point);
    context.fillStyle = colour;
    ellipse(context, x, y, radius * scale, radius * scale * tall);
  };
  blurred(context, scale * 0.11, () => {
    spot([-0.56, 0.36], 0.24, '#dd6f5a3d', 0.8);
    spot([0.56, 0.36], 0.24, '#dd6f5a3d', 0.8);
    spot([-0.42, -0.16], 0.2, '#a05a4640', 0.7);
    spot([0.42, -0.16], 0.2, '#a05a4640', 0.7);
    spot([0, -0.75], 0.45, '#ffe0c440', 0.5);
    spot([-0.5, 0.2], 0.16, '#ffe6cf4d', 0.5);
    spot([0, 1.2], 0.16, '#ffe0c440', 0.6);
    spot([0, 1.04], 0.2, '#9a523f40', 0.25);
    // The hair's shadow and the far side of the face.
    context.strokeStyle = '#7a3f3066';
    context.lineWidth = scale * 0.16;
    context.stroke(smoothLine(hairline.map(place)));
  });
  // Folds from the nose to the corners of a smiling mouth.
  blurred(context, scale * 0.025, () => {
    context.lineCap = 'round';
    context.lineWidth = scale * 0.03;
    // The opacity follows the smile: 0 leaves the folds invisible, 1 gives 0.15.
    context.strokeStyle = `rgb(143 79 61 / ${smile * 0.15})`;
    for (const side of sides) {
      const fold: readonly FacePoint[] = [
        [side * 0.27, 0.52],
        [side * (0.37 + smile * 0.03), 0.62],
        [side * (0.42 + smile * 0.05), 0.74],
      ];
      context.stroke(smoothLine(fold.map(onFace)));
    }
  });
}

function drawNose(context: Context, { onFace, scale }: Head) {
  blurred(context, scale * 0.03, () => {
    context.strokeStyle = '#a9654b59';
    context.lineWidth = scale * 0.055;
    context.lineCap = 'round';
    const bridge: readonly FacePoint[] = [
      [0.13, -0.18, 0.06],
      [0.1, 0.1, 0.14],
      [0.13, 0.34, 0.2],
    ];
    context.stroke(smoothLine(bridge.map(onFace)));
    // These points go to onFace, so the third number is a height above the face's surface, not a z
    // of space as in faceOutline. The half runs out along the upper edge to x 0.2 and back along
    // the lower one, which lets its mirror image close the loop.
    const underside = mirrored<SpacePoint>([
      [0, 0.53, 0.24],
      [0.14, 0.5, 0.14],
      [0.2, 0.47, 0.08],
      [0.1, 0.56, 0.12],
      [0, 0.58, 0.16],
    ]);
    context.fillStyle = '#a4604899';
    context.fill(smoothShape(underside.map(onFace)));
  });
  blurred(context, scale * 0.045, () => {
    context.lineCap = 'round';
    context.strokeStyle = '#fff0dd80';
    context.lineWidth = scale * 0.06;
    const ridge: readonly FacePoint[] = [
      [-0.02, -0.05, 0.12],
      [-0.02, 0.15, 0.22],
      [-0.02, 0.36, 0.32],
    ];
    context.stroke(smoothLine(ridge.map(onFace)));
  });
  blurred(context, scale * 0.008, () => {
    context.strokeStyle = '#8f4f3d8c';
    context.lineWidth = scale * 0.018;
    for (const side of sides) {
      const wing: readonly FacePoint[] = [
        [side * 0.185, 0.36, 0.1],
        [side * 0.23, 0.44, 0.06],
        [side * 0.2, 0.52, 0.08],
        [side * 0.15, 0.53, 0.12],
      ];
      context.stroke(smoothLine(wing.map(onFace)));
    }
    context.fillStyle = '#6d342ab3';
    for (const side of sides) {
      const nostril: readonly FacePoint[] = [
        [side * 0.05, 0.535, 0.2],
        [side * 0.1, 0.505, 0.18],
        [side * 0.145, 0.525, 0.14],
        [side * 0.1, 0.545, 0.16],
      ];
      context.fill(smoothShape(nostril.map(onFace)));
    }
  });
}
