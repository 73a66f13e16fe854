/*
 * Turns a function of u and v into an indexed mesh with texture coordinates and smooth normals.
 * The function is called once for each grid point, row by row, with u and v running from 0 to 1
 * inclusive. Normals are computed from the finished triangles, and only then evened out between
 * the first and last column.
 */
import { BufferAttribute, BufferGeometry, Vector3 } from 'three';

/** A grid of points as triangles that look outwards when u runs from the wearer's back round. */
export function surface(
  columns: number,
  rows: number,
  flipped: boolean,
  at: (u: number, v: number) => Vector3,
): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  const triangles: number[] = [];
  for (let row = 0; row <= rows; row++) {
    for (let column = 0; column <= columns; column++) {
      const [u, v] = [column / columns, row / rows];
      positions.push(...at(u, v).toArray());
      uvs.push(u, v);
      // The last row and column only close the cells before them and start none of their own.
      if (row === rows || column === columns) continue;
      const a = row * (columns + 1) + column;
      // Corners of a cell: with 2 columns, the first cell of row 1 has a = 3, b = 4, c = 6 and d =
      // 7.
      const [b, c, d] = [a + 1, a + columns + 1, a + columns + 2];
      triangles.push(...(flipped ? [a, b, c, b, d, c] : [a, c, b, b, c, d]));
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(Float32Array.from(positions), 3));
  geometry.setAttribute('uv', new BufferAttribute(Float32Array.from(uvs), 2));
  geometry.setIndex(triangles);
  geometry.computeVertexNormals();
  closeSeam(geometry, columns, rows);
  return geometry;
}

/** First and last column are one line on the model, so they share their normals. */
function closeSeam(geometry: BufferGeometry, columns: number, rows: number) {
  // Both columns have vertices of their own because their u differs, 0 against 1. Each normal so
  // far knows only the triangles on its side, which would show as a crease.
  const normals = geometry.getAttribute('normal');
  for (let row = 0; row <= rows; row++) {
    const [first, last] = [row * (columns + 1), row * (columns + 1) + columns];
    const shared = new Vector3()
      .fromBufferAttribute(normals, first)
      .add(new Vector3().fromBufferAttribute(normals, last))
      .normalize();
    for (const i of [first, last]) normals.setXYZ(i, shared.x, shared.y, shared.z);
  }
}
