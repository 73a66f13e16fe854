/** The shapes that shoes are cut against: closed rings of vertices, joined into a skin. Centimetres. */
import { CatmullRomCurve3, Vector3 } from 'three';
import { fillBand } from '../fillBand.mjs';

/** @typedef {import('./skin.mjs').Mesh} Mesh */
/** @typedef {{ at: number, count: number }} Ring */

/**
 * @param {(at: number, turn: number) => Vector3} surface `turn` goes once round, and looked at along
 *   growing `at` it goes against the clock
 * @param {readonly Ring[]} rings a ring of one vertex closes an end
 * @returns {Mesh}
 */
function joinRings(surface, rings) {
  /** @type {Vector3[]} */
  const points = [];
  const numbers = rings.map(({ at, count }) =>
    Array.from({ length: count }, (_, i) => points.push(surface(at, i / count)) - 1),
  );
  /** @type {[number, number, number][]} */
  const triangles = numbers.slice(1).flatMap((ring, i) => {
    const before = numbers[i] ?? [];
    // A single vertex has no edge of its own to put a triangle on.
    return fillBand(points, before, ring)
      .map(([a = 0, b = 0, c = 0]) => /** @type {[number, number, number]} */ ([a, b, c]))
      .filter((triangle) => new Set(triangle).size === 3);
  });
  return { vertices: points.map(({ x, y, z }) => [x, y, z]), triangles };
}

/**
 * Outlines of heel, ankle and lower leg, from below: height, middle [x, z], half width, half depth.
 * @type {readonly [number, number, number, number, number][]}
 */
const legSections = [
  [-1.54, 0.8, -10.8, 0, 0],
  [-1.35, 0.8, -10.8, 1.9, 3],
  [-0.6, 0.8, -10.6, 2.75, 4.6],
  [0.8, 0.8, -10.3, 3.1, 5.3],
  [2.6, 0.82, -10.5, 3.3, 5],
  [4.2, 0.85, -10.8, 3.4, 4.4],
  [6, 0.85, -11, 3.15, 3.9],
  [8.5, 0.82, -11, 2.9, 3.6],
  [12, 0.8, -11, 3, 3.8],
  [15.6, 0.8, -11, 3.25, 4.1],
  [16.5, 0.8, -11, 3, 3.8],
  [16.76, 0.8, -11, 0, 0],
];

const legProfile = {
  middle: new CatmullRomCurve3(legSections.map(([y, x, z]) => new Vector3(x, y, z))),
  size: new CatmullRomCurve3(
    legSections.map(([, , , width, depth]) => new Vector3(width, 0, depth)),
  ),
};

/** @type {(at: number, turn: number) => Vector3} */
function legSurface(at, turn) {
  const middle = legProfile.middle.getPoint(at);
  const size = legProfile.size.getPoint(at);
  // From the back, so that the instep lies within the rings and not at their ends.
  const angle = (turn + 0.5) * 2 * Math.PI;
  return new Vector3(
    middle.x + Math.sin(angle) * size.x,
    middle.y,
    middle.z + Math.cos(angle) * size.z,
  );
}

const legColumns = 18;
/** @type {readonly Ring[]} */
const legRings = [
  { at: 0, count: 1 },
  ...Array.from({ length: 18 }, (_, i) => ({ at: (i + 1) / 19, count: legColumns })),
  { at: 1, count: 1 },
];

export const standard = joinRings(legSurface, legRings);

/** More rings where the edge of a shoe lies, 4 to 8 cm above the sole, and a gap in the instep. */
export function dense() {
  const extra = [5.5, 6.5, 7.5, 8.5, 9.5].map((place) => ({ at: place / 19, count: 24 }));
  const mesh = joinRings(
    legSurface,
    [...legRings, ...extra].sort((a, b) => a.at - b.at),
  );
  const openingHeight = 4.4;
  const nearest = mesh.triangles
    .map((triangle, place) => {
      const corners = triangle.map((corner) => mesh.vertices[corner] ?? [0, 0, 0]);
      /** @param {number} axis */
      const middle = (axis) => corners.reduce((sum, corner) => sum + (corner[axis] ?? 0), 0) / 3;
      return {
        place,
        away: Math.hypot(middle(0) - 0.8, middle(1) - openingHeight, middle(2) + 6.5),
      };
    })
    .reduce((a, b) => (b.away < a.away ? b : a));
  // Triangles of one band follow one another round the leg.
  mesh.triangles.splice(nearest.place - 3, 7);
  return mesh;
}

/**
 * Where a loose shoe is widest, as [x, z] from the back of the heel, and beside it the ankle's rim.
 * @type {readonly { outline: readonly [number, number], rim: readonly [number, number] }[]}
 */
const shellSides = [
  { outline: [0.9, -19.73], rim: [0.9, -16.4] },
  { outline: [3.7, -17.6], rim: [3.3, -15.2] },
  { outline: [4.7, -11], rim: [4.3, -12.4] },
  { outline: [4.7, -4], rim: [4.2, -9.6] },
  { outline: [4.79, 1.6], rim: [3.3, -7.6] },
  { outline: [4.4, 5.8], rim: [2, -6.7] },
  { outline: [2.3, 7.7], rim: [0.9, -6.4] },
  { outline: [-1.2, 6.9], rim: [-0.3, -6.7] },
  { outline: [-4.1, 3.9], rim: [-1.6, -7.6] },
  { outline: [-5.3, -0.8], rim: [-2.4, -9.6] },
  { outline: [-4.1, -9], rim: [-2.5, -12.4] },
  { outline: [-2.3, -17.3], rim: [-1.6, -15.2] },
];

const soleMiddle = { x: 0.3, z: -6 };

/**
 * Lines up from the middle of the sole: how far out they are, how far from there to the rim, and their
 * height at the heel and at the toes.
 */
const shellStages = [
  { out: 0, toRim: 0, heel: -3.23, toes: -3.23 },
  { out: 0.55, toRim: 0, heel: -3.23, toes: -3.2 },
  { out: 0.92, toRim: 0, heel: -3.15, toes: -3 },
  { out: 1, toRim: 0, heel: -1.8, toes: -1.6 },
  { out: 1, toRim: 0.1, heel: 1, toes: 0.5 },
  { out: 1, toRim: 0.48, heel: 4.1, toes: 2.4 },
  { out: 1, toRim: 1, heel: 6.09, toes: 6.09 },
].map(
  ({ out, toRim, heel, toes }) =>
    new CatmullRomCurve3(
      shellSides.map(({ outline, rim }) => {
        const x = soleMiddle.x + (outline[0] - soleMiddle.x) * out;
        const z = soleMiddle.z + (outline[1] - soleMiddle.z) * out;
        const forward = (outline[1] + 19.73) / 27.43;
        return new Vector3(
          x + (rim[0] - x) * toRim,
          heel + (toes - heel) * forward,
          z + (rim[1] - z) * toRim,
        );
      }),
      true,
    ),
);

/** @type {(at: number, turn: number) => Vector3} */
const shellSurface = (at, turn) =>
  new CatmullRomCurve3(shellStages.map((outline) => outline.getPoint(turn))).getPoint(at);

export const legcolumn = joinRings(
  shellSurface,
  [24, 30, 32, 32, 32, 24, 16, 9, 1].map((count, i) => ({ at: 1 - i / 8, count })),
);
