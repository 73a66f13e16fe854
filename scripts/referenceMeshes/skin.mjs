/** @typedef {import('./solid.mjs').Point} Point */
/** @typedef {import('./solid.mjs').Shape} Shape */
/** @typedef {{ vertices: [number, number, number][], triangles: [number, number, number][] }} Mesh */

const corners = [0, 1, 2, 3, 4, 5, 6, 7];
const edges = corners.flatMap((corner) =>
  [1, 2, 4].filter((axis) => !(corner & axis)).map((axis) => [corner, corner | axis]),
);

/**
 * Covers a shape with triangles that look outwards: one vertex in each cell of a grid that the surface
 * passes through, pulled onto the surface.
 * @param {Shape} shape
 * @param {{ min: Point, max: Point }} room that the whole shape lies in
 * @param {number} cell
 * @returns {Mesh}
 */
export function skin(shape, { min, max }, cell) {
  const [nx, ny, nz] = /** @type {const} */ ([0, 1, 2]).map((axis) =>
    Math.ceil((max[axis] - min[axis]) / cell),
  );
  const size = { x: nx ?? 0, y: ny ?? 0, z: nz ?? 0 };
  const strides = [1, size.x + 1, (size.x + 1) * (size.y + 1)];
  const [sx = 0, sy = 0, sz = 0] = strides;
  const values = new Float64Array(sz * (size.z + 1));
  for (let z = 0, at = 0; z <= size.z; z++) {
    for (let y = 0; y <= size.y; y++) {
      for (let x = 0; x <= size.x; x++, at++) {
        values[at] = shape(min[0] + x * cell, min[1] + y * cell, min[2] + z * cell);
      }
    }
  }
  /** @param {number} at */
  const value = (at) => values[at] ?? 0;
  /** @param {number} corner */
  const offset = (corner) => (corner & 1 ? sx : 0) + (corner & 2 ? sy : 0) + (corner & 4 ? sz : 0);

  /** @type {Mesh} */
  const mesh = { vertices: [], triangles: [] };
  const vertexOf = new Int32Array(values.length).fill(-1);
  for (let z = 0; z < size.z; z++) {
    for (let y = 0; y < size.y; y++) {
      for (let x = 0; x < size.x; x++) {
        const at = x * sx + y * sy + z * sz;
        const crossed = edges.filter(
          ([a = 0, b = 0]) => value(at + offset(a)) < 0 !== value(at + offset(b)) < 0,
        );
        if (crossed.length === 0) continue;
        const sum = [0, 0, 0];
        for (const [a = 0, b = 0] of crossed) {
          const [from, to] = [value(at + offset(a)), value(at + offset(b))];
          const along = from / (from - to);
          for (const axis of [0, 1, 2]) {
            const [start, end] = [(a >> axis) & 1, (b >> axis) & 1];
            sum[axis] = (sum[axis] ?? 0) + start + along * (end - start);
          }
        }
        const [mx = 0, my = 0, mz = 0] = sum.map((total) => total / crossed.length);
        vertexOf[at] = mesh.vertices.length;
        mesh.vertices.push([
          min[0] + (x + mx) * cell,
          min[1] + (y + my) * cell,
          min[2] + (z + mz) * cell,
        ]);
        // Each crossed edge that ends the cell's lower corner joins the four cells around it.
        for (const [axis, u, v] of [
          [sx, sy, sz],
          [sy, sz, sx],
          [sz, sx, sy],
        ]) {
          const [begin, end] = [value(at), value(at + (axis ?? 0))];
          if (begin < 0 === end < 0) continue;
          const [a, b, c, d] = [at, at - (u ?? 0), at - (u ?? 0) - (v ?? 0), at - (v ?? 0)].map(
            (place) => vertexOf[place] ?? -1,
          );
          addQuad(mesh, [a ?? -1, b ?? -1, c ?? -1, d ?? -1], begin < 0);
        }
      }
    }
  }
  for (let round = 0; round < 3; round++) {
    evenOut(mesh);
    for (const vertex of mesh.vertices) pullOnto(shape, vertex, cell);
  }
  return mesh;
}

/**
 * Splits along the shorter diagonal.
 * @param {Mesh} mesh
 * @param {[number, number, number, number]} quad
 * @param {boolean} isForward
 */
function addQuad({ vertices, triangles }, quad, isForward) {
  const [a, b, c, d] = isForward ? quad : [quad[3], quad[2], quad[1], quad[0]];
  /** @type {(p: number, q: number) => number} */
  const distance = (p, q) =>
    Math.hypot(...[0, 1, 2].map((axis) => (vertices[p]?.[axis] ?? 0) - (vertices[q]?.[axis] ?? 0)));
  if (distance(a, c) < distance(b, d)) triangles.push([a, b, c], [a, c, d]);
  else triangles.push([a, b, d], [b, c, d]);
}

/**
 * Moves every vertex half way to the middle of its neighbours.
 * @param {Mesh} mesh
 */
function evenOut({ vertices, triangles }) {
  const sums = vertices.map(() => [0, 0, 0, 0]);
  for (const triangle of triangles) {
    for (const corner of triangle) {
      const sum = sums[corner] ?? [];
      for (const other of triangle) {
        if (other === corner) continue;
        for (const axis of [0, 1, 2]) sum[axis] = (sum[axis] ?? 0) + (vertices[other]?.[axis] ?? 0);
        sum[3] = (sum[3] ?? 0) + 1;
      }
    }
  }
  vertices.forEach((vertex, i) => {
    const [x = 0, y = 0, z = 0, count = 1] = sums[i] ?? [];
    vertex[0] = (vertex[0] + x / count) / 2;
    vertex[1] = (vertex[1] + y / count) / 2;
    vertex[2] = (vertex[2] + z / count) / 2;
  });
}

/**
 * @param {Shape} shape
 * @param {[number, number, number]} vertex
 * @param {number} cell
 */
function pullOnto(shape, vertex, cell) {
  const step = cell / 50;
  for (let round = 0; round < 3; round++) {
    const [x, y, z] = vertex;
    const value = shape(x, y, z);
    const slope = [
      shape(x + step, y, z) - shape(x - step, y, z),
      shape(x, y + step, z) - shape(x, y - step, z),
      shape(x, y, z + step) - shape(x, y, z - step),
    ].map((rise) => rise / (2 * step));
    const steepness = slope.reduce((sum, rise) => sum + rise * rise, 0) || 1;
    // In a crease the slope says little of where the surface is.
    const way = Math.min(Math.max(value / steepness, -cell / 2), cell / 2);
    for (const axis of /** @type {const} */ ([0, 1, 2])) vertex[axis] -= way * (slope[axis] ?? 0);
  }
}
