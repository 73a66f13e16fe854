import { ball, cut, limb, melt, withDigits } from './solid.mjs';

/** @typedef {import('./solid.mjs').Point} Point */

/**
 * Knuckle, joints and tip of each finger, from the index to the little one, with their radii.
 * @type {readonly { joints: readonly Point[], radii: readonly number[] }[]}
 */
const fingers = [
  {
    joints: [
      [-2.95, 0.25, -8.9],
      [-3.35, 0.15, -12.9],
      [-3.45, -0.4, -15.2],
      [-3.45, -1, -16.9],
    ],
    radii: [1.1, 0.88, 0.8, 0.68],
  },
  {
    joints: [
      [-0.85, 0.5, -9.3],
      [-0.95, 0.45, -13.8],
      [-0.95, -0.2, -16.5],
      [-0.95, -0.9, -18.3],
    ],
    radii: [1.12, 0.9, 0.82, 0.7],
  },
  {
    joints: [
      [1.2, 0.35, -8.9],
      [1.45, 0.2, -13],
      [1.5, -0.5, -15.6],
      [1.5, -1.2, -17.3],
    ],
    radii: [1.05, 0.85, 0.78, 0.67],
  },
  {
    joints: [
      [3.05, 0, -8],
      [3.65, -0.2, -11.2],
      [3.85, -0.8, -13.1],
      [3.9, -1.35, -14.6],
    ],
    radii: [0.95, 0.75, 0.69, 0.6],
  },
];

/** @type {readonly Point[]} */
const thumb = [
  [-2.2, -0.9, -2.2],
  [-4.2, -1.9, -5.5],
  [-5.3, -2.8, -8.1],
  [-5.7, -3.2, -10.2],
];
const thumbRadii = [1.4, 1.2, 0.95, 0.78];

/**
 * @param {readonly Point[]} joints
 * @param {readonly number[]} radii
 */
const digit = (joints, radii) =>
  melt(
    0.35,
    joints.slice(1).map((joint, i) => {
      const [start = joint, startRadius = 0, endRadius = 0] = [joints[i], radii[i], radii[i + 1]];
      return limb(start, startRadius, joint, endRadius);
    }),
  );

const body = melt(1.3, [
  // The forearm is flat at the wrist and grows rounder towards the elbow.
  limb([0.1, 0, -1], 2.65, [0, -0.1, 4], 2.75, 1.42),
  limb([0, -0.1, 4], 2.6, [0, -0.3, 14], 3.9, 1.2),
  ...fingers.map(({ joints: [knuckle = /** @type {Point} */ ([0, 0, 0])] }) =>
    limb([knuckle[0] * 0.45, 0, -1.6], 1.35, knuckle, 1.12),
  ),
  // The heels of the hand: below the thumb and below the little finger.
  limb([-1.9, -0.8, -2.6], 1.4, [-3.4, -0.9, -6], 1.2),
  limb([1.9, -0.7, -2.4], 1.3, [2.7, -0.5, -6], 1.05),
]);

const forearmEnd = 10;

/** A right hand with its back up, the wrist at the origin and the forearm cut off. */
export const hand = cut(
  withDigits(
    melt(0.8, [body, ball([1.75, 1, 1.2], 0.95)]),
    [digit(thumb, thumbRadii), ...fingers.map(({ joints, radii }) => digit(joints, radii))],
    0.9,
  ),
  (_x, _y, z) => z - forearmEnd,
  1.6,
);

/** @type {{ min: Point, max: Point }} */
export const handRoom = { min: [-7.5, -5, -20], max: [6, 5, 10.6] };
