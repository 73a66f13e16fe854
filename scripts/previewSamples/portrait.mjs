/*
 * Draws one complete portrait on a 2D canvas from a head pose and an expression. drawPortrait
 * builds the head once and hands it to painters that run from the room at the back to the front
 * hair, each painting over what is already there. Features are given in head units and projected
 * to pixels by place or onFace, while line widths, blurs and small ellipses are multiplied by
 * scale. The helpers clipped and blurred save and restore the canvas state, so styles set inside
 * their callbacks are gone afterwards.
 */
import { createHead } from './head.mjs';
import { blend, mirrored, smoothPath } from './paths.mjs';

/**
 * The sample face of the engine preview: a friendly drawn person in natural proportions.
 *
 * @typedef {import('./head.mjs').FacePoint} FacePoint
 * @typedef {object} Expression
 * @property {number} blink 0 is open, 1 shut
 * @property {number} smile 0 to 1
 * @property {number} open how far the mouth is open, 0 to 1
 * @property {number} brows how far they are raised, 0 to 1
 * @property {[number, number]} gaze -1 to 1 to the right and down
 */

export const pictureWidth = 1080;
export const pictureHeight = 1920;

const skin = { light: '#f3c6a4', base: '#e3a884', shade: '#bd7a5c', deep: '#8f4f3d' };
/**
 * Keep these at six digits: drawStrands adds two opacity digits to light and shade.
 */
const hair = { light: '#a06a4f', middle: '#65392d', base: '#4f2c25', shade: '#2c1817' };
const knit = { light: '#3f8f8a', base: '#2b716f', shade: '#1b4f52' };
const lips = { light: '#d9807a', base: '#b9575a', shade: '#7d3038' };

/**
 * Only the right half is listed, from the top down to the chin. These are points of space for
 * place, so the depth is written out and not taken from the skull's surface.
 */
const faceOutline = mirrored([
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
 * @param {CanvasRenderingContext2D} context
 * @param {import('./head.mjs').HeadPose} pose
 * @param {Expression} expression
 */
export function drawPortrait(context, pose, expression) {
  const head = createHead(pose);
  // The order is the depth order, as the canvas has no other. The room fills the whole picture
  // with opaque colour, which also covers an earlier frame; the front hair comes last so that it
  // falls over the face.
  drawRoom(context);
  drawBackHair(context, head);
  drawBody(context, head);
  drawFace(context, head, expression);
  drawFrontHair(context, head);
}

/**
 * Works in picture pixels and takes no head, so the background stands still while the head moves.
 */
function drawRoom(context) {
  const wall = context.createLinearGradient(0, 0, pictureWidth, pictureHeight);
  wall.addColorStop(0, '#e9dccb');
  wall.addColorStop(0.55, '#cdbfae');
  wall.addColorStop(1, '#9d9389');
  context.fillStyle = wall;
  context.fillRect(0, 0, pictureWidth, pictureHeight);
  blurred(context, 70, () => {
    context.fillStyle = '#fff6e4b0';
    // Starts 60 pixels left of the picture, so the soft edge of the blur on that side falls mostly
    // outside it.
    context.fillRect(-60, 120, 330, 1000);
    context.fillStyle = '#7f9a86a8';
    ellipse(context, 960, 880, 210, 420);
    context.fillStyle = '#5f7f6f80';
    ellipse(context, 1040, 1120, 170, 330);
  });
}

/**
 * All depths are negative, which puts this layer behind the middle of the head, so it shifts
 * against the face as the head turns.
 */
function drawBackHair(context, { place }) {
  const outline = mirrored([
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
  ]).map((point) => place(...point));
  context.fillStyle = verticalGradient(context, place, -1.7, 2, [hair.base, hair.shade, hair.base]);
  context.fill(smoothPath(outline));
}

function drawBody(context, { place, scale }) {
  const [x, y] = place(0, 1.3, 0);
  // The body follows only 35% of the head's sideways movement: a chin point at x 640 is 100 pixels
  // from the middle of 540, so the body's centre goes to 575. Vertically it follows fully, through
  // top.
  const centre = pictureWidth / 2 + (x - pictureWidth / 2) * 0.35;
  const top = y + scale * 0.4;
  // Body coordinates in units of scale, measured from the neckline. They do not pass through
  // place, so the shoulders do not turn or tilt with the head.
  const at = (across, down) => [centre + across * scale, top + down * scale];

  // The neck bends with the head.
  const neck = [
    place(-0.5, 0.9, 0),
    at(-0.5, -0.05),
    at(-0.72, 0.3),
    at(0, 0.75),
    at(0.72, 0.3),
    at(0.5, -0.05),
    place(0.5, 0.9, 0),
  ];
  // Both ends have the same x, so the shading runs straight down, darkest under the chin.
  const neckShade = context.createLinearGradient(0, y - scale * 0.2, 0, top + scale * 0.4);
  neckShade.addColorStop(0, skin.deep);
  neckShade.addColorStop(0.6, skin.shade);
  neckShade.addColorStop(1, skin.base);
  context.fillStyle = neckShade;
  // Painted before the shoulders: the neck reaches down to 0.75 and the neckline only to 0.56, so
  // the cloth covers the neck's lower end and no gap opens between them.
  context.fill(smoothPath(neck));

  // Goes down the left side, across the bottom at 4, up the right side and back along the
  // neckline. Its last points are the ones drawKnit uses for the collar, so change both together.
  const shoulders = smoothPath([
    at(-0.62, 0.06),
    at(-1.2, 0.3),
    at(-2, 0.62),
    at(-2.5, 1.5),
    at(-2.6, 4),
    at(2.6, 4),
    at(2.5, 1.5),
    at(2, 0.62),
    at(1.2, 0.3),
    at(0.62, 0.06),
    at(0.4, 0.42),
    at(0, 0.56),
    at(-0.4, 0.42),
  ]);
  const cloth = context.createLinearGradient(centre - scale * 2, top, centre + scale * 2, top + scale);
  cloth.addColorStop(0, knit.light);
  cloth.addColorStop(0.5, knit.base);
  cloth.addColorStop(1, knit.shade);
  context.fillStyle = cloth;
  context.fill(shoulders);
  clipped(context, shoulders, () => drawKnit(context, at, scale));
}

/**
 * Relies on the clip to the shoulders set by drawBody, as the ribs and the collar both reach
 * beyond the cloth.
 */
function drawKnit(context, at, scale) {
  context.strokeStyle = '#0f3a3d30';
  context.lineWidth = scale * 0.02;
  // The ribs fan out on their way down: rib 26 starts at 1.56 across, passes 2.6 and ends at 2.99.
  // Rib 0 stays in the centre.
  for (let rib = -26; rib <= 26; rib += 1) {
    context.stroke(
      smoothPath([at(rib * 0.06, 0), at(rib * 0.1, 1), at(rib * 0.115, 4)], false),
    );
  }
  const collar = [at(-0.62, 0.06), at(-0.4, 0.42), at(0, 0.56), at(0.4, 0.42), at(0.62, 0.06)];
  context.lineCap = 'round';
  context.strokeStyle = knit.shade;
  context.lineWidth = scale * 0.2;
  // The collar is stroked twice on the same line, dark at 0.2 and then light at 0.15, which leaves
  // a dark rim of 0.025. As the line is the edge of the clip, roughly only its lower half is seen.
  context.stroke(smoothPath(collar, false));
  context.strokeStyle = knit.light;
  context.lineWidth = scale * 0.15;
  context.stroke(smoothPath(collar, false));
}

function drawFace(context, head, expression) {
  const { place, onFace, scale } = head;
  // place takes three separate numbers, so each point is spread. Giving place straight to map
  // would pass it the point, its index and the array. onFace takes one array and can be given to
  // map directly.
  const outline = smoothPath(faceOutline.map((point) => place(...point)));
  // The light falls from the upper left, and its centre lies on the face, so the bright area moves
  // with the head.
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
    for (const side of [-1, 1]) {
      drawEye(context, head, expression, side);
      drawBrow(context, head, expression, side);
    }
    drawMouth(context, head, expression);
  });
}

function drawFaceShades(context, { onFace, place, scale }, { smile }) {
  // The shape is a flat ellipse in the picture: the pose moves its centre but does not squash or
  // tilt it.
  const spot = (point, radius, colour, tall = 1) => {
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
    // An open line, since closing it would draw a band across the face from the left temple to the
    // right cheek.
    context.stroke(
      smoothPath(
        [
          [0.97, 0.5, 0.2],
          [0.99, -0.2, 0.15],
          [0.86, -0.82, 0.2],
          [0.4, -1.2, 0.4],
          [-0.4, -1.2, 0.4],
          [-0.86, -0.82, 0.2],
          [-0.99, -0.2, 0.15],
        ].map((point) => place(...point)),
        false,
      ),
    );
  });
  // Folds from the nose to the corners of a smiling mouth.
  blurred(context, scale * 0.025, () => {
    context.lineCap = 'round';
    context.lineWidth = scale * 0.03;
    context.strokeStyle = `rgb(143 79 61 / ${smile * 0.15})`;
    for (const side of [-1, 1]) {
      // A smile pushes the lower points outwards: at 1 the fold passes x 0.4 and ends at 0.47, at
      // 0 it passes 0.37 and ends at 0.42. The start beside the nose stays put.
      const fold = [
        [side * 0.27, 0.52],
        [side * (0.37 + smile * 0.03), 0.62],
        [side * (0.42 + smile * 0.05), 0.74],
      ];
      context.stroke(smoothPath(fold.map(onFace), false));
    }
  });
}

function drawNose(context, { onFace, scale }) {
  blurred(context, scale * 0.03, () => {
    context.strokeStyle = '#a9654b59';
    context.lineWidth = scale * 0.055;
    context.lineCap = 'round';
    // Shades only the right side of the nose, the one turned away from the light that drawFace
    // sets at the upper left.
    const bridge = [
      [0.13, -0.18, 0.06],
      [0.1, 0.1, 0.14],
      [0.13, 0.34, 0.2],
    ];
    context.stroke(smoothPath(bridge.map(onFace), false));
    const underside = mirrored([
      [0, 0.53, 0.24],
      [0.14, 0.5, 0.14],
      [0.2, 0.47, 0.08],
      [0.1, 0.56, 0.12],
      [0, 0.58, 0.16],
    ]);
    context.fillStyle = '#a4604899';
    context.fill(smoothPath(underside.map(onFace)));
  });
  // Comes after the shading of the bridge, so the highlight lies over its blurred edge. The depth
  // grows from 0.12 to 0.32 down the ridge, so the tip shifts more than the root when the head
  // turns.
  blurred(context, scale * 0.045, () => {
    context.lineCap = 'round';
    context.strokeStyle = '#fff0dd80';
    context.lineWidth = scale * 0.06;
    const ridge = [
      [-0.02, -0.05, 0.12],
      [-0.02, 0.15, 0.22],
      [-0.02, 0.36, 0.32],
    ];
    context.stroke(smoothPath(ridge.map(onFace), false));
  });
  blurred(context, scale * 0.008, () => {
    context.strokeStyle = '#8f4f3d8c';
    context.lineWidth = scale * 0.018;
    for (const side of [-1, 1]) {
      const wing = [
        [side * 0.185, 0.36, 0.1],
        [side * 0.23, 0.44, 0.06],
        [side * 0.2, 0.52, 0.08],
        [side * 0.15, 0.53, 0.12],
      ];
      context.stroke(smoothPath(wing.map(onFace), false));
    }
    context.fillStyle = '#6d342ab3';
    for (const side of [-1, 1]) {
      const nostril = [
        [side * 0.05, 0.535, 0.2],
        [side * 0.1, 0.505, 0.18],
        [side * 0.145, 0.525, 0.14],
        [side * 0.1, 0.545, 0.16],
      ];
      context.fill(smoothPath(nostril.map(onFace)));
    }
  });
}

const eyeCentre = [0.42, -0.02];
/** From the inner to the outer corner, relative to the eye's centre. */
const openLid = [
  [-0.22, 0.045],
  [-0.14, -0.062],
  [-0.01, -0.118],
  [0.13, -0.09],
  [0.225, 0.005],
];
/**
 * Has five points, like openLid, and the same two corners. drawEye blends the lids by index, so a
 * point added to one needs a partner in the other.
 */
const lowerLid = [
  [-0.22, 0.045],
  [-0.12, 0.083],
  [0.01, 0.1],
  [0.14, 0.074],
  [0.225, 0.005],
];

/**
 * The eye is described once, from the inner to the outer corner, and toFace multiplies x by side
 * to mirror it. The 0.03 taken off the depth sets the eye slightly into the face.
 */
function drawEye(context, { onFace, scale }, { blink, smile, gaze }, side) {
  const toFace = ([x, y], depth = 0) =>
    onFace([side * (eyeCentre[0] + x), eyeCentre[1] + y, depth - 0.03]);
  // A smile lifts the lower lid.
  const lower = lowerLid.map(([x, y]) => [x, y - smile * 0.022 * (1 - (x / 0.225) ** 2)]);
  // The closed lid stops 0.012 above the lower one, so the opening keeps a thin slit even at blink
  // 1.
  const shutLine = lower.map(([x, y]) => [x, y - 0.012]);
  // At blink 0.5 without a smile, the middle point lies halfway between (-0.01, -0.118) and (0.01,
  // 0.088), at (0, -0.015).
  const upper = blend(openLid, shutLine, blink);
  // The lower lid's end points are left out because the upper lid already supplies the corners.
  // The arrow around toFace is needed: map would otherwise pass the index as the depth and lift
  // each point further off the face.
  const opening = smoothPath([...upper, ...lower.slice(1, -1).reverse()].map((it) => toFace(it)));

  clipped(context, opening, () => {
    // toFace mirrors x, so gaze is multiplied by side once more to cancel that. With a gaze of 1
    // to the right, the irises go to 0.47 and -0.37, both 0.05 to the right of their eye's centre.
    const [x, y] = toFace([gaze[0] * 0.05 * side, -0.022 + gaze[1] * 0.03], 0.01);
    const white = context.createRadialGradient(x, y, 0, x, y, scale * 0.24);
    white.addColorStop(0, '#fffaf3');
    white.addColorStop(1, '#d9c6ba');
    context.fillStyle = white;
    // Larger than the eye on purpose; the clip cuts it to the opening.
    context.fillRect(x - scale, y - scale, scale * 2, scale * 2);
    drawIris(context, x, y, scale * 0.128);
    blurred(context, scale * 0.02, () => {
      context.strokeStyle = '#4a2a2480';
      context.lineWidth = scale * 0.045;
      // The upper lid's shadow, painted over the iris and cut off at the lid by the clip.
      context.stroke(smoothPath(upper.map((it) => toFace(it)), false));
    });
  });

  context.lineCap = 'round';
  context.strokeStyle = '#a05f4d80';
  context.lineWidth = scale * 0.012;
  context.stroke(smoothPath(lower.map((it) => toFace(it)), false));
  // Outside the clip, since the lashes lie above the opening and would be cut away.
  drawLashes(context, upper, toFace, scale);

  // The crease follows the lid for only 35% of its way, so it sinks a little in a blink without
  // closing. The five offsets belong to the five lid points and are largest in the middle.
  const crease = blend(openLid, shutLine, blink * 0.35).map(([x, y], index) => [
    x * 1.04,
    y - [0.02, 0.052, 0.058, 0.05, 0.03][index],
  ]);
  blurred(context, scale * 0.006, () => {
    context.strokeStyle = '#8f4f3d99';
    context.lineWidth = scale * 0.014;
    context.stroke(smoothPath(crease.map((it) => toFace(it)), false));
  });
}

function drawIris(context, x, y, radius) {
  // The inner circle sits 0.3 of the radius below the centre, which makes the lower part of the
  // iris lighter.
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
  // The glints come after the pupil so that they lie on top. Their offsets are in picture pixels
  // and the same for both eyes, as the light is, and are not mirrored by side.
  ellipse(context, x - radius * 0.34, y - radius * 0.36, radius * 0.2, radius * 0.24);
  context.fillStyle = '#ffffff59';
  ellipse(context, x + radius * 0.36, y + radius * 0.4, radius * 0.13, radius * 0.1);
}

/** One tapering stroke: thin at the inner corner, with a small flick at the outer one. */
function drawLashes(context, upper, toFace, scale) {
  // One thickness for each of the five lid points, taken upwards from the lid. The flick starts
  // from the last point, index 4, so a lid with more points needs changes here too.
  const thickness = [0.004, 0.018, 0.026, 0.03, 0.018];
  const top = upper.map(([x, y], index) => [x, y - thickness[index]]);
  const flick = [upper[4][0] + 0.05, upper[4][1] - 0.035];
  const outline = [...top, flick, ...[...upper].reverse()];
  context.fillStyle = '#2b1714';
  context.fill(smoothPath(outline.map((it) => toFace(it))));
}

/**
 * Full brows and a full smile raise it by 0.08. The points run outwards along the top edge and
 * back along the bottom one, and side mirrors them.
 */
function drawBrow(context, { onFace, scale }, { brows, smile }, side) {
  const lift = brows * 0.07 + smile * 0.01;
  const brow = [
    [0.19, -0.325, 0.02],
    [0.33, -0.385, 0.02],
    [0.5, -0.41, 0.02],
    [0.67, -0.355, 0.02],
    [0.745, -0.275, 0.02],
    [0.65, -0.32, 0.02],
    [0.5, -0.36, 0.02],
    [0.34, -0.33, 0.02],
    [0.2, -0.27, 0.02],
  ].map(([x, y, depth]) => onFace([side * x, y - lift, depth]));
  blurred(context, scale * 0.008, () => {
    context.fillStyle = '#5a342ac4';
    context.fill(smoothPath(brow));
  });
}

function drawMouth(context, { onFace, scale }, { smile, open }) {
  // A smile widens the mouth and raises its corners, opening narrows it: (0.3, 0.86) at rest,
  // (0.375, 0.785) at smile 1, and x 0.27 at open 1.
  const corner = [0.3 + smile * 0.075 - open * 0.03, 0.86 - smile * 0.075];
  const gap = open * 0.17 + smile * 0.035;
  const raise = (points) => points.map(([x, y, depth]) => onFace([x, y, depth]));
  const upperEdge = [
    [0.17, 0.835 - smile * 0.01, 0.07],
    [0, 0.865 - smile * 0.004, 0.1],
    [-0.17, 0.835 - smile * 0.01, 0.07],
  ];
  // Even with a gap of 0 its middle is at 0.87, just below the upper edge at 0.865, so the two
  // edges do not coincide.
  const lowerEdge = [
    [-0.17, 0.845 + gap * 0.8, 0.07],
    [0, 0.87 + gap, 0.1],
    [0.17, 0.845 + gap * 0.8, 0.07],
  ];
  const right = [...corner, 0.01];
  const left = [-corner[0], corner[1], 0.01];

  const inside = smoothPath(raise([right, ...upperEdge, left, ...lowerEdge]));
  context.fillStyle = '#4b1a20';
  context.fill(inside);
  // Teeth go in before the lips, which then cover the border of the opening.
  clipped(context, inside, () => drawTeeth(context, onFace, scale, gap));

  // From the right corner over the top to the left one, then back along the reversed upper edge.
  // The copy keeps upperEdge in its order for the line stroked between the lips.
  const upperLip = [
    right,
    [0.2, 0.785 - smile * 0.012, 0.07],
    [0.065, 0.755, 0.1],
    [0, 0.775, 0.1],
    [-0.065, 0.755, 0.1],
    [-0.2, 0.785 - smile * 0.012, 0.07],
    left,
    ...[...upperEdge].reverse(),
  ];
  const lowerLip = [
    left,
    ...lowerEdge,
    right,
    [0.19, 0.945 + gap * 0.85 - smile * 0.02, 0.06],
    [0, 0.985 + gap * 0.95 - smile * 0.016, 0.08],
    [-0.19, 0.945 + gap * 0.85 - smile * 0.02, 0.06],
  ];
  context.fillStyle = lips.base;
  context.fill(smoothPath(raise(upperLip)));
  // This point moves down with the gap, so the shine stays on the lower lip. The small highlight
  // below is placed from the same pixels.
  const [x, y] = onFace([0, 0.92 + gap, 0.1]);
  const shine = context.createRadialGradient(x, y, 0, x, y, scale * 0.3);
  shine.addColorStop(0, lips.light);
  shine.addColorStop(1, lips.base);
  context.fillStyle = shine;
  context.fill(smoothPath(raise(lowerLip)));

  context.strokeStyle = lips.shade;
  context.lineCap = 'round';
  context.lineWidth = scale * 0.014;
  context.stroke(smoothPath(raise([right, ...upperEdge, left]), false));
  blurred(context, scale * 0.015, () => {
    context.fillStyle = '#fff1ea66';
    ellipse(context, x - scale * 0.04, y + scale * 0.005, scale * 0.08, scale * 0.016);
  });
}

/**
 * Drawn inside the clip to the opening. With a gap of 0 the reddish ellipse has no height, and it
 * grows with the gap.
 */
function drawTeeth(context, onFace, scale, gap) {
  const teeth = [
    [0.27, 0.78],
    [0, 0.8],
    [-0.27, 0.78],
    [-0.25, 0.87 + gap * 0.35],
    [0, 0.895 + gap * 0.4],
    [0.25, 0.87 + gap * 0.35],
  ];
  context.fillStyle = '#fbf3ea';
  context.fill(smoothPath(teeth.map(onFace)));
  blurred(context, scale * 0.02, () => {
    context.fillStyle = '#c8616a';
    const [x, y] = onFace([0, 0.93 + gap]);
    ellipse(context, x, y, scale * 0.15, scale * gap * 0.3);
  });
}

/**
 * Both edges of the hair on each side of the parting, from the parting to the tips.
 * @type {readonly { outer: FacePoint[], inner: FacePoint[] }[]}
 */
const locks = [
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

function drawFrontHair(context, head) {
  for (const { outer, inner } of locks) {
    // Outer edge from parting to tips, then the inner edge back to the parting, so the outline
    // does not cross itself.
    const outline = [...outer, ...[...inner].reverse()];
    const path = smoothPath(outline.map((point) => head.place(...point)));
    context.fillStyle = verticalGradient(context, head.place, -1.7, 1.8, [
      hair.base,
      hair.middle,
      hair.base,
      hair.middle,
    ]);
    context.fill(path);
    clipped(context, path, () => drawStrands(context, head, outer, inner));
  }
}

function drawStrands(context, { place, scale }, outer, inner) {
  const count = 34;
  context.lineCap = 'round';
  for (let strand = 0; strand <= count; strand += 1) {
    // Uneven, as hair falls.
    const part = (strand + 0.6 * Math.sin(strand * 2.4)) / count;
    // The parts stay between 0 and 1, from the outer edge to just short of the inner one at strand
    // 34. Blending in space before placing lets the strands turn with the head.
    const line = blend(outer, inner, part).map((point) => place(...point));
    // True for about a third of the strands. Strand 1 is light, as sin 1.7 is 0.99; strand 2 is
    // dark, as sin 3.4 is -0.26.
    const isLight = Math.sin(strand * 1.7) > 0.45;
    context.strokeStyle = isLight ? `${hair.light}59` : `${hair.shade}40`;
    // As 3.1 is just under pi, the sine's size grows slowly from strand to strand: the width goes
    // from 0.014 at the outer edge to nearly 0.028 at the inner one.
    context.lineWidth = scale * (0.014 + 0.014 * Math.abs(Math.sin(strand * 3.1)));
    context.stroke(smoothPath(line, false));
  }
}

/**
 * The ends are points on the head's axis, so the gradient tilts and shifts with the pose. Four
 * colours get the stops 0, 1/3, 2/3 and 1; at least two are needed, as a single one would divide 0
 * by 0.
 */
function verticalGradient(context, place, from, to, colours) {
  const [x1, y1] = place(0, from, 0);
  const [x2, y2] = place(0, to, 0);
  const gradient = context.createLinearGradient(x1, y1, x2, y2);
  for (const [index, colour] of colours.entries()) {
    gradient.addColorStop(index / (colours.length - 1), colour);
  }
  return gradient;
}

/**
 * Fills with the current fillStyle, so set that first. beginPath drops the previous shape, which
 * would otherwise be filled again. The canvas throws on a negative radius, hence Math.abs.
 */
function ellipse(context, x, y, radiusX, radiusY) {
  context.beginPath();
  context.ellipse(x, y, Math.abs(radiusX), Math.abs(radiusY), 0, 0, Math.PI * 2);
  context.fill();
}

/**
 * A clip can only be narrowed, not widened, so restoring the saved state is what ends it. Nested
 * calls draw where both paths overlap.
 */
function clipped(context, path, draw) {
  context.save();
  context.clip(path);
  draw();
  context.restore();
}

/**
 * The filter works on each fill and stroke separately, not on the group as a whole. The radius is
 * in pixels, so callers multiply it by scale to keep the softness in proportion.
 */
function blurred(context, radius, draw) {
  context.save();
  context.filter = `blur(${radius}px)`;
  draw();
  context.restore();
}
