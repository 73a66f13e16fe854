// Writes the feet and the hand of calibration/meshes, on which shoes and watches are fitted.
import { writeFileSync } from 'node:fs';
import { foot, footRoom } from './referenceMeshes/foot.mjs';
import { hand, handRoom } from './referenceMeshes/hand.mjs';
import { dense, legcolumn, standard } from './referenceMeshes/occluders.mjs';
import { fitMesh, packMesh } from './referenceMeshes/packMesh.mjs';
import { skin } from './referenceMeshes/skin.mjs';

/** @typedef {import('./referenceMeshes/packMesh.mjs').Bounds} Bounds */
/** @typedef {import('./referenceMeshes/skin.mjs').Mesh} Mesh */

/** @type {Bounds} */
const footBounds = { min: [-0.053, -0.0323, -0.1693], max: [0.0489, 0.0843, 0.077] };
/** @type {Bounds} */
const legBounds = { min: [-0.0264, -0.0154, -0.156], max: [0.0427, 0.1676, -0.0497] };
/** @type {Bounds} */
const shellBounds = { min: [-0.053, -0.0323, -0.1973], max: [0.0479, 0.0609, 0.077] };

/** On the fourth toe. Where it lies ties the foot to its frame. */
const firstVertex = /** @type {const} */ ([-0.02862, -0.00094, 0.06446]);

/**
 * Puts the vertex nearest to a place exactly there and at the head of the list, and an unconnected
 * triangle after its first one.
 * @param {Mesh} mesh
 * @param {readonly [number, number, number]} place
 * @returns {Mesh}
 */
function startAt({ vertices, triangles }, place) {
  /** @param {readonly number[]} vertex */
  const away = (vertex) => Math.hypot(...place.map((value, axis) => value - (vertex[axis] ?? 0)));
  const nearest = vertices.reduce((a, b) => (away(b) < away(a) ? b : a));
  console.log(`The first vertex moved by ${(away(nearest) * 1000).toFixed(2)} mm.`);
  const start = vertices.indexOf(nearest);
  vertices[start] = [...place];

  const first = triangles.find((triangle) => triangle.includes(start)) ?? [0, 0, 0];
  while (first[0] !== start) first.push(/** @type {number} */ (first.shift()));
  const second = triangles.find((triangle) => !triangle.some((corner) => first.includes(corner)));
  if (!second) throw new Error('The mesh has no two triangles apart.');
  const leading = [...first, ...second];
  const rest = [...vertices.keys()].filter((vertex) => !leading.includes(vertex));
  const order = [...leading, ...rest];
  const numbers = new Uint32Array(order.length);
  order.forEach((old, number) => {
    numbers[old] = number;
  });
  const ordered = [first, second, ...triangles.filter((each) => each !== first && each !== second)];
  return {
    vertices: order.map((old) => vertices[old] ?? [0, 0, 0]),
    triangles: ordered.map(([a, b, c]) => [numbers[a] ?? 0, numbers[b] ?? 0, numbers[c] ?? 0]),
  };
}

/**
 * @param {string} name
 * @param {Mesh} mesh
 * @param {number} decimals
 * @param {{ bounds?: Bounds, first?: readonly [number, number, number] }} [facts]
 */
function write(name, mesh, decimals, { bounds, first } = {}) {
  fitMesh(mesh, decimals, bounds);
  const ordered = first ? startAt(mesh, first) : mesh;
  const text = JSON.stringify(packMesh(ordered, decimals, bounds), null, 2);
  writeFileSync(new URL(`../calibration/meshes/${name}.json`, import.meta.url), `${text}\n`);
  console.log(name, ordered.vertices.length, ordered.triangles.length, `${text.length >> 10} KB`);
}

write('footReference', skin(foot, footRoom, 0.136), 5, { bounds: footBounds, first: firstVertex });
write('wristReference', skin(hand, handRoom, 0.46), 5);
write('standardOccluder', standard, 5, { bounds: legBounds });
write('denseOccluder', dense(), 6, { bounds: legBounds });
write('legcolumnOccluder', legcolumn, 6, { bounds: shellBounds });
