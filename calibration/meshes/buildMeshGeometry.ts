import { BufferAttribute, BufferGeometry } from 'three';
import type { MeshRecord } from './meshRecord';

/** Meshes are stored for the right side; mirrored ones have their triangles wound the other way round. */
export function buildMeshGeometry(
  { vertices, indices }: MeshRecord,
  mirror = false,
): BufferGeometry {
  const positions = Float32Array.from(vertices);
  if (mirror) {
    for (let at = 0; at < positions.length; at += 3) positions[at] = -(positions[at] ?? 0);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  geometry.setIndex(new BufferAttribute(Uint32Array.from(indices), 1));
  geometry.computeVertexNormals();
  geometry.computeBoundingBox();
  return geometry;
}
