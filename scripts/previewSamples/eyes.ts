/*
 * Draws one eye or one brow, shaped by the expression. Eye points are kept relative to the eye's
 * centre and blended there for a blink; only then does toFace mirror them for the side and hand
 * them to onFace, which turns them into picture points. Within an eye the order matters: the
 * eyeball is clipped to the opening between the lids, and the lid line, lashes and crease go over
 * it.
 */
import { blurred, type Context, clipped, ellipse } from './brush';
import type { Expression, Side } from './expression';
import type { FacePoint, Head, PicturePoint } from './head';
import { blend, smoothLine, smoothShape } from './paths';

/** Relative to the eye's centre; x grows towards the outer corner. */
type EyePoint = readonly [x: number, y: number];

/**
 * Holds for side 1; toFace mirrors x for side -1.
 */
const eyeCentre: EyePoint = [0.42, -0.02];
/** From the inner to the outer corner, relative to the eye's centre. */
const openLid: readonly EyePoint[] = [
  [-0.22, 0.045],
  [-0.14, -0.062],
  [-0.01, -0.118],
  [0.13, -0.09],
  [0.225, 0.005],
];
/**
 * Has the same corner points as openLid, which lets drawEye leave them out when it joins the two
 * lids.
 */
const lowerLid: readonly EyePoint[] = [
  [-0.22, 0.045],
  [-0.12, 0.083],
  [0.01, 0.1],
  [0.14, 0.074],
  [0.225, 0.005],
];

const openCrease: readonly EyePoint[] = [
  [-0.229, 0.025],
  [-0.146, -0.114],
  [-0.01, -0.176],
  [0.135, -0.14],
  [0.234, -0.025],
];
/** How thick the lashes are along the lid. */
const lashes = [0.004, 0.018, 0.026, 0.03, 0.018];

export function drawEye(
  context: Context,
  { onFace, scale }: Head,
  { blink, smile, gaze }: Expression,
  side: Side,
): void {
  // An outer corner at x 0.225 comes to 0.645 on the face for side 1 and to -0.645 for side -1.
  const toFace = ([x, y]: EyePoint) => onFace([side * (eyeCentre[0] + x), eyeCentre[1] + y, -0.03]);
  // A smile lifts the lower lid.
  const lower = lowerLid.map(([x, y]): EyePoint => [x, y - smile * 0.022 * (1 - (x / 0.225) ** 2)]);
  // Lies just above the lower lid, smile included, so the closing lid meets it wherever the smile
  // has lifted it.
  const shutLine = lower.map(([x, y]): EyePoint => [x, y - 0.012]);
  const upper = blend(openLid, shutLine, blink);
  // Runs outwards along the upper lid and back along the lower one, without repeating the corners.
  const opening = smoothShape([...upper, ...lower.slice(1, -1).reverse()].map(toFace));

  clipped(context, opening, () => {
    // The factor side cancels the mirroring in toFace, so both eyes look the same way: a gaze of 1
    // puts the irises at 0.47 and -0.37 instead of 0.42 and -0.42.
    const [x, y] = toFace([gaze[0] * 0.05 * side, -0.022 + gaze[1] * 0.03]);
    const white = context.createRadialGradient(x, y, 0, x, y, scale * 0.24);
    white.addColorStop(0, '#fffaf3');
    white.addColorStop(1, '#d9c6ba');
    context.fillStyle = white;
    context.fillRect(x - scale, y - scale, scale * 2, scale * 2);
    drawIris(context, x, y, scale * 0.128);
    // The upper lid's shadow on the eyeball. Inside the clip, its blur can't spread onto the skin.
    blurred(context, scale * 0.02, () => {
      context.strokeStyle = '#4a2a2480';
      context.lineWidth = scale * 0.045;
      context.stroke(smoothLine(upper.map(toFace)));
    });
  });

  context.lineCap = 'round';
  context.strokeStyle = '#a05f4d80';
  context.lineWidth = scale * 0.012;
  context.stroke(smoothLine(lower.map(toFace)));
  drawLashes(context, upper, toFace);

  // Follows the lid only in part: even a full blink uses a weight of 0.35.
  const crease = blend(openCrease, shutLine, blink * 0.35);
  blurred(context, scale * 0.006, () => {
    context.strokeStyle = '#8f4f3d99';
    context.lineWidth = scale * 0.014;
    context.stroke(smoothLine(crease.map(toFace)));
  });
}

function drawIris(context: Context, x: number, y: number, radius: number) {
  const iris = context.createRadialGradient(x, y + radius * 0.3, radius * 0.2, x, y, radius);
  iris.addColorStop(0, '#b07a45');
  iris.addColorStop(0.6, '#7a4a2a');
  iris.addColorStop(0.9, '#43261a');
  iris.addColorStop(1, '#2a1712');
  context.fillStyle = iris;
  ellipse(context, x, y, radius, radius);
  context.fillStyle = '#160c0a';
  ellipse(context, x, y, radius * 0.43, radius * 0.43);
  context.fillStyle = '#ffffffeb';
  // The highlights are not mirrored, so the light falls on both eyes from the same direction.
  ellipse(context, x - radius * 0.34, y - radius * 0.36, radius * 0.2, radius * 0.24);
  context.fillStyle = '#ffffff59';
  ellipse(context, x + radius * 0.36, y + radius * 0.4, radius * 0.13, radius * 0.1);
}

/** One tapering stroke: thin at the inner corner, with a small flick at the outer one. */
function drawLashes(
  context: Context,
  upper: readonly EyePoint[],
  toFace: (point: EyePoint) => PicturePoint,
) {
  // Pairs thickness with lid points by index, so lashes needs one entry for each point of openLid.
  // The middle point of an open lid rises from -0.118 to -0.144.
  const top = upper.map(([x, y], index): EyePoint => [x, y - (lashes[index] ?? 0)]);
  const [cornerX, cornerY] = upper.at(-1) ?? eyeCentre;
  const flick: EyePoint = [cornerX + 0.05, cornerY - 0.035];
  const outline = [...top, flick, ...[...upper].reverse()];
  context.fillStyle = '#2b1714';
  context.fill(smoothShape(outline.map(toFace)));
}

export function drawBrow(
  context: Context,
  { onFace, scale }: Head,
  { brows, smile }: Expression,
  side: Side,
): void {
  // Subtracted below, as y grows downwards: raised brows and a full smile together lift each point
  // by 0.08.
  const lift = brows * 0.07 + smile * 0.01;
  const brow: readonly FacePoint[] = [
    [0.19, -0.325, 0.02],
    [0.33, -0.385, 0.02],
    [0.5, -0.41, 0.02],
    [0.67, -0.355, 0.02],
    [0.745, -0.275, 0.02],
    [0.65, -0.32, 0.02],
    [0.5, -0.36, 0.02],
    [0.34, -0.33, 0.02],
    [0.2, -0.27, 0.02],
  ];
  const outline = brow.map(([x, y, depth]) => onFace([side * x, y - lift, depth]));
  blurred(context, scale * 0.008, () => {
    context.fillStyle = '#5a342ac4';
    context.fill(smoothShape(outline));
  });
}
