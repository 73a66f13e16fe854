/**
 * Designs the part of the head that the published face mesh lacks: forehead, crown, sides and back.
 * One curve leaves each vertex of the face's rim, passes through the sections below and ends at the
 * back; loops of vertices are laid across the curves, each with fewer than the one before.
 */
import { CatmullRomCurve3, Vector3 } from 'three';
import { fillBand } from '../fillBand.mjs';

/** @typedef {import('./readFaceMesh.mjs').FaceMesh} FaceMesh */

/** Outlines through the skull, in centimetres; top and bottom lie on the midline. */
const sections = [
  { top: [12.7, 2.3], side: [7.66, 0.3, -4.6], bottom: [-8.6, 1.2] },
  { top: [15.15, -4.3], side: [7.7, 2.2, -7.6], bottom: [-7, -4.4] },
  { top: [13.4, -10.8], side: [6.8, 4, -11.2], bottom: [-4.2, -9.8] },
  { top: [10, -13.7], side: [4.3, 5, -13.8], bottom: [0.2, -13.3] },
];

/** Below 1, the skull is fuller towards its upper corners than an ellipse. */
const upperFullness = 0.74;

/** The two rearmost vertices, between which the last loop closes. */
const backLeft = new Vector3(1.457411, 5.701516, -14.818726);
const backRight = new Vector3(-1.727803, 5.701516, -14.818726);

/** Vertices that set the head's extent; the designed vertex nearest to each moves there. */
const extremes = {
  hairline: new Vector3(-0.088834, 10.931847, 3.733089),
  crown: new Vector3(-0.156459, 15.2106, -4.363015),
  side: new Vector3(-7.816237, 2.4, -7.2),
};

/** `at` counts sections from the rim (0) to the back (5). */
const loops = [
  { at: 0.55, vertices: 36 },
  { at: 1, vertices: 36 },
  { at: 1.4, vertices: 32 },
  { at: 1.8, vertices: 28 },
  { at: 2.25, vertices: 24 },
  { at: 2.7, vertices: 20 },
  { at: 3.2, vertices: 14 },
  { at: 3.75, vertices: 10 },
  { at: 4.4, vertices: 5 },
];

/** The rim of the face, from the top towards +X. */
const rim = [
  10, 338, 297, 332, 284, 251, 389, 356, 454, 323, 361, 288, 397, 365, 379, 378, 400, 377, 152, 148,
  176, 149, 150, 136, 172, 58, 132, 93, 234, 127, 162, 21, 54, 103, 67, 109,
];

/**
 * @param {typeof sections[number]} section
 * @param {number} turn 0 at the top, a quarter at +X
 */
function outlinePoint({ top, side, bottom }, turn) {
  const across = Math.sin(turn * 2 * Math.PI);
  const up = Math.cos(turn * 2 * Math.PI);
  const fullness = up > 0 ? upperFullness : 1;
  const [x = 0, y = 0, z = 0] = side;
  const [endY = 0, endZ = 0] = up > 0 ? top : bottom;
  return new Vector3(
    x * Math.sign(across) * Math.abs(across) ** fullness,
    y + (endY - y) * Math.abs(up) ** fullness,
    z + (endZ - z) * up * up,
  );
}

/**
 * The curve from one rim vertex to the back. A point within the face before it and one beyond the
 * back after it make the head's surface run on smoothly at both ends.
 * @param {FaceMesh} face
 * @param {number} place of the vertex along the rim
 */
function curveToBack(face, place) {
  const turn = place / rim.length;
  const start = rim[place] ?? 0;
  const within = face.triangles
    .filter((triangle) => triangle.includes(start))
    .flat()
    .filter((vertex) => !rim.includes(vertex))
    .map((vertex) => new Vector3(...(face.vertices[vertex] ?? [])));
  const inner = within
    .reduce((sum, point) => sum.add(point), new Vector3())
    .divideScalar(within.length);
  const end = new Vector3().lerpVectors(
    backRight,
    backLeft,
    0.5 + Math.sin(turn * 2 * Math.PI) / 2,
  );
  return new CatmullRomCurve3([
    inner,
    new Vector3(...(face.vertices[start] ?? [])),
    ...sections.map((section) => outlinePoint(section, turn)),
    end,
    ...sections.slice(-1).map((section) => outlinePoint(section, turn + 0.5)),
  ]);
}

/**
 * Joins the rim to the first loop, which has a vertex opposite each of the rim's.
 * @param {readonly number[]} opposite
 */
function joinRim(opposite) {
  const leading = [rim.indexOf(356), rim.indexOf(400)];
  return [...new Set([...leading, ...rim.keys()])].flatMap((place) => {
    const next = (place + 1) % rim.length;
    const [a = 0, b = 0, c = 0, d = 0] = [rim[place], rim[next], opposite[next], opposite[place]];
    return [
      [a, b, c],
      [a, c, d],
    ];
  });
}

/**
 * Swaps numbers until each given point has its own, and returns the number of every point.
 * @param {readonly Vector3[]} points
 * @param {ReadonlyMap<number, Vector3 | undefined>} wanted
 */
function numberPoints(points, wanted) {
  const numbers = [...points.keys()];
  for (const [number, point] of wanted) {
    const at = point ? points.indexOf(point) : -1;
    numbers[numbers.indexOf(number)] = numbers[at] ?? 0;
    numbers[at] = number;
  }
  return numbers;
}

/** @param {FaceMesh} face */
export function buildBackOfHead(face) {
  const curves = rim.map((_, place) => curveToBack(face, place));
  const points = face.vertices.map((vertex) => new Vector3(...vertex));
  /** @param {readonly Vector3[]} loop */
  const addLoop = (loop) => loop.map((point) => points.push(point) - 1);

  const rings = loops.map(({ at, vertices }, i) => {
    const across = curves.map((curve) => curve.getPoint((at + 1) / (sections.length + 3)));
    const outline = new CatmullRomCurve3(across, true);
    return addLoop(i === 0 ? across : outline.getSpacedPoints(vertices).slice(0, -1));
  });
  rings.push(addLoop([backLeft, backRight]));
  const own = points.slice(face.vertices.length);
  /** @param {Vector3} extreme */
  const moveNearestTo = (extreme) =>
    own.toSorted((a, b) => a.distanceTo(extreme) - b.distanceTo(extreme))[0]?.copy(extreme);
  moveNearestTo(extremes.side);

  const opposite = rings[0] ?? [];
  /** @param {number} vertex */
  const oppositeOf = (vertex) => points[opposite[rim.indexOf(vertex)] ?? 0];
  const triangles = [
    ...joinRim(opposite),
    ...rings.slice(1).flatMap((ring, i) => fillBand(points, rings[i] ?? [], ring)),
  ];
  const numbers = numberPoints(
    points,
    new Map([
      [468, moveNearestTo(extremes.hairline)],
      [494, oppositeOf(356)],
      [497, oppositeOf(377)],
      [502, oppositeOf(400)],
      [503, oppositeOf(454)],
      [612, moveNearestTo(extremes.crown)],
      [670, backRight],
      [674, backLeft],
    ]),
  );
  /** @type {number[][]} */
  const vertices = [];
  points.forEach((point, i) => {
    vertices[numbers[i] ?? 0] = point.toArray().map((value) => Number(value.toFixed(6)));
  });
  return {
    vertices: vertices.slice(face.vertices.length),
    triangles: triangles.map((triangle) => triangle.map((vertex) => numbers[vertex] ?? 0)),
  };
}
