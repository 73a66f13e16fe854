/*
 * Turns the canonical face mesh into SVG path data. The vertices are scaled once, when the module
 * loads, so that the face oval fills the view box. Both path functions then look the points up by
 * vertex index, for one feature's outline or for the whole mesh.
 */
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_VERTICES,
} from '../../../scene/geometry/canonicalFaceMesh';
import {
  faceOvalAspect,
  LANDMARK_GROUPS,
  type LandmarkGroup,
  planeBounds,
} from '../../../scene/geometry/faceLandmarks';

/** The drawing is as wide as this and 100 high. */
export const faceViewBoxWidth = faceOvalAspect * 100;

export const faceOutlineFeatures = [
  'FACE_OVAL',
  'LEFT_EYE',
  'RIGHT_EYE',
  'LIPS_OUTER',
  'LIPS_INNER',
] as const satisfies readonly LandmarkGroup[];

const oval = planeBounds(LANDMARK_GROUPS.FACE_OVAL.map((index) => CANONICAL_FACE_VERTICES[index]!));

/** The model's y points up, the drawing's down. */
const points = CANONICAL_FACE_VERTICES.map(([x, y]) => {
  const across = ((x - oval.minX) / oval.width) * faceViewBoxWidth;
  // The oval's top, at minY + height, gives 0 and its bottom, at minY, gives 100.
  const down = (1 - (y - oval.minY) / oval.height) * 100;
  return `${across.toFixed(3)} ${down.toFixed(3)}`;
});

const closedPath = (indices: readonly number[]) =>
  `M${indices.map((index) => points[index]).join('L')}Z`;

export function faceFeaturePath(feature: LandmarkGroup): string {
  return closedPath(LANDMARK_GROUPS[feature]);
}

export function faceMeshPath(): string {
  const triangles: string[] = [];
  // Three indices in a row make one triangle.
  for (let at = 0; at < CANONICAL_FACE_TRIANGLES.length; at += 3) {
    triangles.push(closedPath(CANONICAL_FACE_TRIANGLES.slice(at, at + 3)));
  }
  return triangles.join('');
}
