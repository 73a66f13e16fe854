/**
 * Bodies modelled as rounded limbs that melt into one another. A shape is a function that is negative
 * inside, positive outside and about as steep as a distance. Lengths are in centimetres.
 */

/** @typedef {readonly [number, number, number]} Point */
/** @typedef {(x: number, y: number, z: number) => number} Shape */

/**
 * A limb from one end to the other, whose thickness changes on the way.
 * @param {Point} start
 * @param {number} startRadius
 * @param {Point} end
 * @param {number} endRadius
 * @param {number} [flatness] how much wider than high it is
 * @returns {Shape}
 */
export function limb(start, startRadius, end, endRadius, flatness = 1) {
  const [ax, ay, az] = start;
  const [dx, dy, dz] = [end[0] - ax, (end[1] - ay) * flatness, end[2] - az];
  const length2 = dx * dx + dy * dy + dz * dz || 1;
  return (x, y, z) => {
    const [px, py, pz] = [x - ax, (y - ay) * flatness, z - az];
    const along = Math.min(Math.max((px * dx + py * dy + pz * dz) / length2, 0), 1);
    const distance = Math.hypot(px - along * dx, py - along * dy, pz - along * dz);
    return distance - startRadius - along * (endRadius - startRadius);
  };
}

/**
 * @param {Point} centre
 * @param {number} radius
 */
export const ball = (centre, radius) => limb(centre, radius, centre, radius);

/**
 * The lesser of two values, rounded where they meet.
 * @param {number} a
 * @param {number} b
 * @param {number} softness
 */
export function softMin(a, b, softness) {
  const near = Math.max(softness - Math.abs(a - b), 0) / softness;
  return Math.min(a, b) - (near * near * softness) / 4;
}

/**
 * @param {number} softness
 * @param {readonly Shape[]} shapes
 * @returns {Shape}
 */
export const melt = (softness, shapes) => (x, y, z) =>
  shapes.reduce((sum, shape) => softMin(sum, shape(x, y, z), softness), 1e3);

/**
 * Toes or fingers on a body: each melts into it, but hardly into its neighbours.
 * @param {Shape} body
 * @param {readonly Shape[]} digits
 * @param {number} softness
 * @returns {Shape}
 */
export const withDigits = (body, digits, softness) => (x, y, z) => {
  const core = body(x, y, z);
  return digits.reduce(
    (sum, digit) => softMin(sum, softMin(core, digit(x, y, z), softness), 0.06),
    core,
  );
};

/**
 * Cuts away what lies beyond a height or depth.
 * @param {Shape} shape
 * @param {(x: number, y: number, z: number) => number} beyond positive on the side that goes
 * @param {number} rounding
 * @returns {Shape}
 */
export const cut = (shape, beyond, rounding) => (x, y, z) =>
  -softMin(-shape(x, y, z), -beyond(x, y, z), rounding);
