/*
 * Names points and groups of points on the canonical face by vertex index, and measures flat
 * bounds over vertices. Each index is a row of `CANONICAL_FACE_VERTICES`, so the lists hold only
 * for that vertex order. The bounds of the whole face are worked out once, when the module loads.
 */
import type { Vec3 } from '../../base/json';
import { CANONICAL_FACE_VERTICES } from './canonicalFaceMesh';

export const KEY_LANDMARKS = {
  NOSE_TIP: 1,
  NOSE_BRIDGE: 6,
  FOREHEAD: 10,
  CHIN: 152,
  LEFT_EYE_INNER: 33,
  RIGHT_EYE_INNER: 263,
} as const;

/**
 * The oval, brows, eyes and lips are closed outlines in drawing order; the rest are point sets.
 * LEFT_ groups lie at −X.
 */
export const LANDMARK_GROUPS = {
  FACE_OVAL: [
    10, 338, 297, 332, 284, 251, 389, 356, 454, 323, 361, 288, 397, 365, 379, 378, 400, 377, 152,
    148, 176, 149, 150, 136, 172, 58, 132, 93, 234, 127, 162, 21, 54, 103, 67, 109,
  ],
  LEFT_EYEBROW: [70, 63, 105, 66, 107, 55, 65, 52, 53, 46],
  RIGHT_EYEBROW: [300, 293, 334, 296, 336, 285, 295, 282, 283, 276],
  LEFT_EYE: [33, 7, 163, 144, 145, 153, 154, 155, 133, 173, 157, 158, 159, 160, 161, 246],
  RIGHT_EYE: [362, 382, 381, 380, 374, 373, 390, 249, 263, 466, 388, 387, 386, 385, 384, 398],
  NOSE: [
    1, 2, 3, 4, 5, 6, 19, 94, 370, 354, 274, 44, 125, 195, 197, 48, 64, 98, 97, 2, 326, 327, 278,
    294, 331,
  ],
  LIPS_OUTER: [
    61, 146, 91, 181, 84, 17, 314, 405, 321, 375, 291, 409, 270, 269, 267, 0, 37, 39, 40, 185,
  ],
  LIPS_INNER: [
    78, 191, 80, 81, 82, 13, 312, 311, 310, 415, 308, 324, 318, 402, 317, 14, 87, 178, 88, 95,
  ],
  LEFT_CHEEK: [116, 117, 118, 119, 100, 36, 142, 126, 217, 50],
  RIGHT_CHEEK: [345, 346, 347, 348, 329, 266, 371, 355, 437, 280],
  FOREHEAD: [10, 151, 9, 8, 168, 6, 197, 195, 5, 4],
} as const satisfies Record<string, readonly number[]>;

export type LandmarkGroup = keyof typeof LANDMARK_GROUPS;

export interface PlaneBounds {
  readonly minX: number;
  readonly maxX: number;
  readonly minY: number;
  readonly maxY: number;
  /**
   * At least 0.00001, so for points on one vertical line it exceeds maxX − minX.
   */
  readonly width: number;
  readonly height: number;
}

/** Width and height are never zero, so callers may divide by them. */
export function planeBounds(points: readonly Vec3[]): PlaneBounds {
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  // An empty list gives Infinity for the minimum and −Infinity for the maximum; width and height
  // still come out as the smallest value, but the corners are useless.
  const [minX, maxX] = [Math.min(...xs), Math.max(...xs)];
  const [minY, maxY] = [Math.min(...ys), Math.max(...ys)];
  const smallest = 0.00001;
  return {
    minX,
    maxX,
    minY,
    maxY,
    width: Math.max(maxX - minX, smallest),
    height: Math.max(maxY - minY, smallest),
  };
}

/**
 * About 15.486 wide and 17.665 high, hence the aspect of about 0.877 below.
 */
export const faceBounds = planeBounds(CANONICAL_FACE_VERTICES);

/** Width over height of the face oval, which reaches the face's own bounds. */
export const faceOvalAspect = faceBounds.width / faceBounds.height;

/**
 * Hands out the table's own row, not a copy; an index outside 0 to 467 gives undefined.
 */
export const landmarkPosition = (index: number): Vec3 | undefined => CANONICAL_FACE_VERTICES[index];
