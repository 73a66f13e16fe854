import { deflateSync } from 'node:zlib';

/** @typedef {import('./skin.mjs').Mesh} Mesh */
/** @typedef {readonly [number, number, number]} Triple */
/** @typedef {{ min: Triple, max: Triple }} Bounds */

/**
 * Stretches a mesh, given in centimetres, to its exact bounds in metres, and rounds it.
 * @param {Mesh} mesh
 * @param {number} decimals
 * @param {Bounds} [bounds]
 */
export function fitMesh({ vertices }, decimals, bounds) {
  const unit = 10 ** decimals;
  for (const axis of /** @type {const} */ ([0, 1, 2])) {
    const values = vertices.map((vertex) => vertex[axis]);
    const [low, high] = [
      values.reduce((a, b) => Math.min(a, b)),
      values.reduce((a, b) => Math.max(a, b)),
    ];
    const [from, to] = bounds ? [bounds.min[axis], bounds.max[axis]] : [low / 100, high / 100];
    for (const vertex of vertices) {
      const metres = from + ((vertex[axis] - low) / (high - low)) * (to - from);
      vertex[axis] = Math.round(metres * unit) / unit;
    }
  }
}

/**
 * What the page unpacks again: whole numbers, each as its difference from the one before it.
 * @param {Mesh} mesh
 * @param {number} decimals
 * @param {Bounds} [bounds]
 */
export function packMesh({ vertices, triangles }, decimals, bounds) {
  const unit = 10 ** decimals;
  return {
    decimals,
    ...(bounds && { bounds }),
    vertices: packNumbers(
      vertices.flat().map((value) => Math.round(value * unit)),
      3,
    ),
    indices: packNumbers(triangles.flat(), 1),
  };
}

/**
 * @param {readonly number[]} numbers
 * @param {number} distance from each number to the one that it is compared with
 */
function packNumbers(numbers, distance) {
  const bytes = [];
  for (const [at, number] of numbers.entries()) {
    const change = number - (numbers[at - distance] ?? 0);
    // The sign goes last, so that small changes stay small numbers of either sign.
    let rest = change < 0 ? -change * 2 - 1 : change * 2;
    for (; rest > 127; rest >>= 7) bytes.push((rest & 127) | 128);
    bytes.push(rest);
  }
  return deflateSync(Uint8Array.from(bytes), { level: 9 }).toString('base64');
}
