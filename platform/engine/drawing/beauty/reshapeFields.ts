/*
 * Holds, for every reshape key, the fields that carry it out, as plain data in centimetres. Keys
 * that work on a pair, such as eyes or brows, mostly go through bothSides, which derives the left
 * field from the right one. The move is made elsewhere: reshapeMove scales shift, grow, turn and
 * out by the value, so a negative value reverses an effect, while reach stays the same.
 */
import type { ReshapeKey } from '../../../../face/beauty/reshapeParameters';

/**
 * Moves the skin around a place, ever less towards its rim. Lengths are in centimetres on the face,
 * with x to the picture's right and y up; all of it is for a value of 1.
 */
export interface ReshapeField {
  /** The mean of these landmarks. */
  readonly at: readonly number[];
  /**
   * Half the width and height of an ellipse around the place; nothing beyond it moves. Both must
   * be above zero, since distances are divided by them.
   */
  readonly reach: readonly [across: number, up: number];
  readonly shift?: readonly [right: number, up: number];
  /** How much wider and higher it gets. */
  readonly grow?: readonly [across: number, up: number];
  /** Radians against the clock. */
  readonly turn?: number;
  /** Towards the camera when the face looks into it. */
  readonly out?: number;
}

/**
 * Left and right are the picture's, as bothSides expects. Two landmarks stand for the point midway
 * between them.
 */
const leftEye = [33, 133];
const rightEye = [263, 362];
const leftBrow = [105, 66];
const rightBrow = [334, 296];
const mouth = [13, 14];
const middle = [5];

/** The same on both sides; shifts and turns are given for the picture's right. */
function bothSides(
  left: readonly number[],
  right: readonly number[],
  field: Omit<ReshapeField, 'at'>,
) {
  // Only the sideways part of a shift and the turn change sign. For browSpacing, [0.4, 0] on the
  // right becomes [-0.4, 0] on the left, so the brows part instead of both sliding the same way. A
  // missing shift or turn stays missing.
  const { shift, turn } = field;
  const mirrored = {
    ...field,
    ...(shift && { shift: [-shift[0], shift[1]] as const }),
    ...(turn !== undefined && { turn: -turn }),
  };
  return [
    { at: left, ...mirrored },
    { at: right, ...field },
  ];
}

const size = (amount: number) => [amount, amount] as const;
const round = (reach: number) => [reach, reach] as const;
/**
 * Spread into the eye entries below, so that they share one reach and a change here alters them
 * together.
 */
const eye = { reach: round(3.1) } as const;

/**
 * The Record type demands an entry for each ReshapeKey, so a new key doesn't compile without one.
 * Where fields overlap, their pushes add up. As an example, eye at a value of 1 grows by 0.2
 * within 3.1 cm: skin 1 cm from the centre has a share of (1 - 0.104)² ≈ 0.8 and moves outwards by
 * about 0.16 cm.
 */
export const reshapeFields: Readonly<Record<ReshapeKey, readonly ReshapeField[]>> = {
  lip: [{ at: mouth, reach: [4, 2.4], grow: [0.06, 0.4] }],
  faceSlim: [{ at: [4, 13], reach: [12, 9], grow: [-0.13, 0] }],
  eye: bothSides(leftEye, rightEye, { ...eye, grow: size(0.2) }),
  nose: [{ at: [4], reach: [3.6, 4], grow: size(-0.4) }],
  chin: [{ at: [152], reach: [7, 5], shift: [0, 1.1] }],
  brow: bothSides(leftBrow, rightBrow, { reach: [3.4, 2.2], shift: [0, 0.6] }),
  browThickness: bothSides(leftBrow, rightBrow, { reach: [3.4, 1.3], grow: [0, 0.6] }),
  jaw: [{ at: [17], reach: [11, 5], grow: [-0.15, 0] }],
  mouthWidth: [{ at: mouth, reach: [4.8, 2.6], grow: [0.3, 0] }],
  forehead: [{ at: [10], reach: [9, 5], shift: [0, 1.2] }],
  browArch: bothSides([105], [334], { reach: round(1.8), shift: [0, 0.45] }),
  browLength: bothSides([70], [300], { reach: round(2), shift: [0.45, 0] }),
  browSpacing: bothSides(leftBrow, rightBrow, { reach: [3.6, 1.8], shift: [0.4, 0] }),
  noseWidth: [{ at: [2], reach: [3.2, 2.2], grow: [-0.3, 0] }],
  noseLength: [{ at: [2], reach: [2.8, 2.8], shift: [0, 0.55] }],
  noseBridge: [{ at: [6], reach: [2.2, 3], grow: [-0.3, 0] }],
  noseTip: [{ at: [4], reach: round(2), grow: size(-0.28) }],
  eyeSpacing: bothSides(leftEye, rightEye, { ...eye, shift: [0.4, 0] }),
  eyeSlant: bothSides(leftEye, rightEye, { ...eye, turn: 0.18 }),
  cheekbones: [{ at: [195], reach: [11, 4], grow: [-0.12, 0] }],
  chinWidth: [{ at: [152], reach: [5, 3.4], grow: [-0.28, 0] }],
  browTilt: bothSides(leftBrow, rightBrow, { reach: [3.4, 2], turn: 0.18 }),
  foreheadWidth: [{ at: [151], reach: [11, 4.5], grow: [-0.11, 0] }],
  mouthPosition: [{ at: mouth, reach: [4.8, 3], shift: [0, 0.6] }],
  smile: bothSides([61], [291], { reach: [2.4, 2.2], shift: [0.25, 0.6] }),
  upperLip: [{ at: [0], reach: [3, 1.2], shift: [0, 0.3] }],
  lowerLip: [{ at: [17], reach: [3, 1.4], shift: [0, -0.35] }],
  faceLength: [{ at: [152], reach: [12, 11], shift: [0, 1.1] }],
  eyeHeight: bothSides(leftEye, rightEye, { reach: [4, 4], shift: [0, 0.5] }),
  headSize: [{ at: middle, reach: round(17), grow: size(-0.14) }],
  noseTipDepth: [{ at: [4], reach: round(2.4), out: 0.8 }],
  noseBridgeHeight: [{ at: [6], reach: [2.2, 3], out: 0.6 }],
  noseGlobalHeight: [{ at: [5], reach: [3, 4.5], out: 0.8 }],
  chinDepth: [{ at: [152], reach: [4.5, 4], out: 1 }],
  midfaceDepth: [{ at: middle, reach: [7, 4.5], out: 0.8 }],
  mouthDepth: [{ at: mouth, reach: [4.5, 3], out: 0.8 }],
  eyeLeftDepth: [{ at: leftEye, ...eye, out: 0.6 }],
  eyeRightDepth: [{ at: rightEye, ...eye, out: 0.6 }],
  browsDepth: bothSides(leftBrow, rightBrow, { reach: [3.6, 2], out: 0.6 }),
  eyeLeftSize: [{ at: leftEye, ...eye, grow: size(0.2) }],
  eyeRightSize: [{ at: rightEye, ...eye, grow: size(0.2) }],
  eyeLeftDistance: [{ at: leftEye, ...eye, shift: [-0.4, 0] }],
  eyeRightDistance: [{ at: rightEye, ...eye, shift: [0.4, 0] }],
  eyeLeftRotation: [{ at: leftEye, ...eye, turn: -0.18 }],
  eyeRightRotation: [{ at: rightEye, ...eye, turn: 0.18 }],
};
