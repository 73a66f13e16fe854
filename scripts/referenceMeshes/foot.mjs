import { ball, cut, limb, melt, withDigits } from './solid.mjs';

/** @typedef {import('./solid.mjs').Point} Point */

/**
 * Joints of the toes from the big one outwards, seen from above as [x, z], with heights above the sole.
 * The toes are lifted, as they are in a shoe with a heel.
 * @type {readonly { ball: Point, bend: Point, tip: Point, radii: [number, number, number] }[]}
 */
const toes = [
  {
    ball: [3.1, 1.75, 0.9],
    bend: [3.2, 2.65, 4.3],
    tip: [2.85, 2.7, 6.4],
    radii: [1.45, 1.18, 1.2],
  },
  {
    ball: [1.25, 2.1, 1.7],
    bend: [0.85, 3.2, 4.7],
    tip: [0.62, 2.75, 6.6],
    radii: [1.3, 0.8, 0.84],
  },
  {
    ball: [-0.6, 2, 1.2],
    bend: [-0.95, 3.15, 4.3],
    tip: [-1.12, 2.65, 6.25],
    radii: [1.25, 0.77, 0.8],
  },
  {
    ball: [-2.3, 1.8, 0.3],
    bend: [-2.6, 3, 3.75],
    tip: [-2.78, 2.5, 5.95],
    radii: [1.2, 0.75, 0.8],
  },
  {
    ball: [-3.85, 1.5, -1],
    bend: [-4.2, 2.5, 2.2],
    tip: [-4.35, 2.1, 4.1],
    radii: [1.2, 0.76, 0.8],
  },
];

const body = melt(1.6, [
  // Heel, with the tendon above it.
  limb([0.8, 2.7, -13.7], 3.1, [0.7, 2.4, -11], 2.9),
  limb([0.85, 4.5, -14.5], 1.6, [0.85, 14, -13.4], 1.5),
  // Ankle and shin.
  limb([0.85, 5.5, -10.6], 3, [0.85, 15, -10.9], 2.95),
  // Instep, higher on the inside.
  limb([1.2, 6.2, -9], 2.7, [1.6, 3.1, -0.4], 1.7),
  limb([0, 4.4, -8.5], 2.4, [-1.7, 2.4, -0.6], 1.5),
  // The outer edge stands on the ground, the inner one is arched.
  limb([-0.6, 1.6, -11], 2, [-3.6, 1.5, -2], 1.5),
  ...toes.map(({ ball: joint, radii }) => ball(joint, radii[0])),
  // The skin between the toes.
  limb([2.3, 2.35, 2.7], 1.1, [-0.6, 2.3, 2.7], 0.95),
  limb([-0.6, 2.3, 2.7], 0.95, [-3.5, 1.85, 0.9], 0.9),
]);

const ankleBones = [ball([2.85, 8, -10.4], 1.35), ball([-1.15, 6.9, -11.4], 1.4)];

const digits = toes.map(({ ball: joint, bend, tip, radii }) =>
  melt(0.5, [limb(joint, radii[0] * 0.8, bend, radii[1]), limb(bend, radii[1], tip, radii[2])]),
);

const footTop = 11.66;

/** A right foot on the ground, cut off above the ankle. */
export const foot = cut(
  cut(withDigits(melt(1.2, [body, ...ankleBones]), digits, 0.9), (_x, y) => -y, 0.9),
  (_x, y) => y - footTop,
  0.3,
);

/** @type {{ min: Point, max: Point }} */
export const footRoom = { min: [-6.5, -0.5, -18], max: [6.5, 12.2, 8.8] };
