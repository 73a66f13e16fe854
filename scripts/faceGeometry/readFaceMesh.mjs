/** @typedef {[number, number, number]} Vec3 */
/** @typedef {{ vertices: Vec3[], triangles: Vec3[], uvs: [number, number][] }} FaceMesh */

/** @param {number} value */
const round5 = (value) => Number(value.toFixed(5));

/**
 * Reads the published Wavefront OBJ, whose texture coordinates have indices of their own.
 * @param {string} text
 * @returns {FaceMesh}
 */
export function readFaceMesh(text) {
  const lines = text.split('\n').map((line) => line.trim().split(/\s+/));
  /** @param {string} keyword */
  const rows = (keyword) => lines.filter(([first]) => first === keyword).map((row) => row.slice(1));
  const vertices = rows('v').map(([x, y, z]) => /** @type {Vec3} */ ([x, y, z].map(Number)));
  const coordinates = rows('vt').map((row) => row.map(Number));

  /** @type {[number, number][]} */
  const uvs = new Array(vertices.length);
  const triangles = rows('f').map((corners) => {
    const triangle = corners.map((corner) => {
      const [vertex = 0, coordinate = 0] = corner.split('/').map(Number);
      const [u = 0, v = 0] = coordinates[coordinate - 1] ?? [];
      uvs[vertex - 1] = [round5(u), round5(1 - v)];
      return vertex - 1;
    });
    return /** @type {Vec3} */ (triangle);
  });
  return { vertices, triangles, uvs };
}
