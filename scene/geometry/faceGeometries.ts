/*
 * Builds three.js geometries from the canonical face and head tables: the face mesh, the head
 * occluder and a flat oval. Each passes through one helper that sets positions, optional UVs and
 * indices, then derives vertex normals from the winding. Every call makes a new geometry.
 */
import { BufferAttribute, BufferGeometry } from 'three';
import { clampUnit } from '../../base/colour';
import type { Vec2 } from '../../document/filterManifest';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
  CANONICAL_FACE_VERTICES,
} from './canonicalFaceMesh';
import { faceBounds, LANDMARK_GROUPS, type PlaneBounds, planeBounds } from './faceLandmarks';
import { HEAD_OCCLUDER_TRIANGLES, HEAD_OCCLUDER_VERTICES } from './headOccluderMesh';

/** "generated" maps the face flat from the front, with v growing upwards. */
export type FaceUvMode = 'canonical' | 'generated';

/**
 * Dividing is possible because `planeBounds` never gives a zero width or height. A point halfway
 * across gets 0.5, and one outside is clamped to the edge.
 */
const uvWithin = ({ minX, minY, width, height }: PlaneBounds, x: number, y: number): Vec2 => [
  clampUnit((x - minX) / width),
  clampUnit((y - minY) / height),
];

function buildGeometry(
  positions: Float32Array,
  triangles: Uint16Array,
  uvs?: readonly Vec2[],
): BufferGeometry {
  const geometry = new BufferGeometry();
  // The attribute holds on to the array itself, so moving the geometry's vertices in place would
  // also alter a shared table.
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  if (uvs) geometry.setAttribute('uv', new BufferAttribute(Float32Array.from(uvs.flat()), 2));
  geometry.setIndex(new BufferAttribute(triangles, 1));
  geometry.computeVertexNormals();
  return geometry;
}

export function buildFaceMeshGeometry(uvMode: FaceUvMode = 'generated'): BufferGeometry {
  const uvs =
    uvMode === 'canonical'
      ? CANONICAL_FACE_UVS
      : CANONICAL_FACE_VERTICES.map(([x, y]) => uvWithin(faceBounds, x, y));
  return buildGeometry(
    Float32Array.from(CANONICAL_FACE_VERTICES.flat()),
    Uint16Array.from(CANONICAL_FACE_TRIANGLES),
    uvs,
  );
}

/** The head's tables are shared, not copied. */
export const buildHeadOccluderGeometry = (): BufferGeometry =>
  buildGeometry(HEAD_OCCLUDER_VERTICES, HEAD_OCCLUDER_TRIANGLES);

/** A flat fan over the face oval, at the oval's mean depth. */
export function OvalGeometry(): BufferGeometry {
  const ring = LANDMARK_GROUPS.FACE_OVAL.map((vertex) => CANONICAL_FACE_VERTICES[vertex]!);
  // Each ring point counts equally, however unevenly the points are spaced.
  const mean = (axis: 0 | 1 | 2) => ring.reduce((sum, point) => sum + point[axis], 0) / ring.length;
  const [x, y, z] = [mean(0), mean(1), mean(2)];
  console.log('[OvalGeometry] Using AVERAGE Z:', z.toFixed(2), 'cm');

  const bounds = planeBounds(ring);
  // The centre comes last, at index 36 for 36 ring points: k = 0 gives 36, 1, 0 and k = 35 wraps
  // round to 36, 0, 35. The ring runs clockwise seen from the front, so k + 1 must precede k for
  // the triangles to face +Z.
  const geometry = buildGeometry(
    Float32Array.from([...ring.flatMap((point) => [point[0], point[1], z]), x, y, z]),
    Uint16Array.from(ring.flatMap((_, k) => [ring.length, (k + 1) % ring.length, k])),
    [...ring.map((point) => uvWithin(bounds, point[0], point[1])), [0.5, 0.5]],
  );
  console.log('[OvalGeometry] Created FLAT oval surface:', {
    vertices: ring.length + 1,
    triangles: ring.length,
    bounds: { width: bounds.width.toFixed(2), height: bounds.height.toFixed(2) },
    centroid: { x: x.toFixed(2), y: y.toFixed(2), z: z.toFixed(2) },
    flattenedToZ: z.toFixed(2),
  });
  return geometry;
}
