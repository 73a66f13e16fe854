/*
 * Refines a triangle mesh by one Loop step. The first pass collects each point's neighbours and
 * each edge's opposite corners, and reserves an index for each edge's new point. Then old points
 * are smoothed and edge points appended, and last the triangles are split by those indices. Only
 * positions, index and fresh normals are in the result. The input needs an index, and triangles
 * must share vertices: points that merely coincide are treated as apart.
 */
import { BufferAttribute, BufferGeometry, Vector3 } from 'three';

/** One step of Loop subdivision of a closed triangle mesh: four triangles for each, and rounder. */
export function subdivide(geometry: BufferGeometry): BufferGeometry {
  const index = geometry.index!.array;
  const old = geometry.getAttribute('position');
  const points = Array.from({ length: old.count }, (_, i) =>
    new Vector3().fromBufferAttribute(old, i),
  );
  const neighbours = points.map(() => new Set<number>());
  const edges = new Map<string, { a: number; b: number; across: number[]; middle: number }>();
  // The smaller index comes first in the key, so both triangles at an edge find the same entry.
  const edgeOf = (a: number, b: number) => edges.get(a < b ? `${a} ${b}` : `${b} ${a}`)!;
  for (let at = 0; at < index.length; at += 3) {
    for (let corner = 0; corner < 3; corner++) {
      const [a, b, c] = [0, 1, 2].map((step) => index[at + ((corner + step) % 3)]!);
      neighbours[a!]!.add(b!).add(c!);
      const key = a! < b! ? `${a} ${b}` : `${b} ${a}`;
      if (!edges.has(key)) {
        // New points are numbered after the old ones in the order in which edges turn up: with 8
        // points, the first edge gets 8. The map keeps that order, so the loop that appends them
        // has to walk it unchanged.
        edges.set(key, { a: a!, b: b!, across: [], middle: points.length + edges.size });
      }
      edges.get(key)!.across.push(c!);
    }
  }

  const smoothed = points.map((point, i) => {
    const around = [...neighbours[i]!];
    // With six neighbours the weight is 0.375: the point keeps 0.625 of itself and takes 0.0625 of
    // each neighbour. A point that no triangle uses would divide by zero.
    const weight = 0.625 - (0.375 + 0.25 * Math.cos((2 * Math.PI) / around.length)) ** 2;
    const sum = around.reduce((total, each) => total.add(points[each]!), new Vector3());
    return point
      .clone()
      .multiplyScalar(1 - weight)
      .addScaledVector(sum, weight / around.length);
  });
  for (const { a, b, across } of edges.values()) {
    const middle = points[a]!.clone().add(points[b]!);
    // With a triangle on both sides, the ends count 3/8 each and the opposite corners 1/8 each.
    // Otherwise the plain midpoint is used.
    if (across.length === 2) {
      middle.multiplyScalar(0.375);
      for (const each of across) middle.addScaledVector(points[each]!, 0.125);
    } else middle.multiplyScalar(0.5);
    smoothed.push(middle);
  }

  const triangles: number[] = [];
  for (let at = 0; at < index.length; at += 3) {
    const [a, b, c] = [index[at]!, index[at + 1]!, index[at + 2]!];
    const [ab, bc, ca] = [edgeOf(a, b).middle, edgeOf(b, c).middle, edgeOf(c, a).middle];
    // One triangle at each old corner and one in the middle, all winding like the original.
    triangles.push(a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca);
  }
  const result = new BufferGeometry();
  const positions = Float32Array.from(smoothed.flatMap((point) => point.toArray()));
  result.setAttribute('position', new BufferAttribute(positions, 3));
  result.setIndex(triangles);
  result.computeVertexNormals();
  return result;
}
