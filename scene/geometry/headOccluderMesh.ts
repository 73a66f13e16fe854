import { backOfHeadTriangles, backOfHeadVertices } from './backOfHeadMesh';
import { CANONICAL_FACE_TRIANGLES, CANONICAL_FACE_VERTICES } from './canonicalFaceMesh';

/** The face closed into a whole head. Both share the face's vertices, or they would flicker when drawn together. */
export const HEAD_OCCLUDER_VERTICES = Float32Array.from([
  ...CANONICAL_FACE_VERTICES.flat(),
  ...backOfHeadVertices,
]);

/** The face's triangles come first, in their own order. */
export const HEAD_OCCLUDER_TRIANGLES = Uint16Array.from([
  ...CANONICAL_FACE_TRIANGLES,
  ...backOfHeadTriangles,
]);
