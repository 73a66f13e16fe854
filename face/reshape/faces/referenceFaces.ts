import type { Vec2 } from '../../../document/filterManifest';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
} from '../../../scene/geometry/canonicalFaceMesh';
import { eyeDistance, type FaceFit, fitDetectedLandmarks, fitSimilarity } from '../landmarkWarp';
import type { ReferenceFaceName } from '../reshapeEditor';
import photoAddress from './reference-face.jpg';
import { referenceFaceLandmarks } from './referenceFaceLandmarks';
import templateAddress from './template-face.png';
import { templateImageToUv, templateUvToImage } from './templateMapping';

/** The editor's canvas is a square of this side, and so are both pictures on it. */
export const reshapeCanvasSize = 768;

/** A face to draw strokes on. Points of the picture are in canvas pixels. */
export interface ReferenceFace {
  readonly imageAddress: string;
  readonly fit: FaceFit;
  readonly pixelToUv: (point: Vec2) => Vec2;
  /** Where the face's midline runs down the canvas. */
  readonly symmetryX: number;
}

type Corners = readonly [number, number, number];

/** The mesh over a face, by its landmarks' numbers. */
export const meshTriangles: readonly Corners[] = Array.from(
  { length: CANONICAL_FACE_TRIANGLES.length / 3 },
  (_, at) => CANONICAL_FACE_TRIANGLES.slice(at * 3, at * 3 + 3) as unknown as Corners,
);

const size = reshapeCanvasSize;
const toPixels = ([x, y]: Vec2): Vec2 => [x * size, y * size];

const photoFit = fitDetectedLandmarks(
  referenceFaceLandmarks,
  referenceFaceLandmarks.length / 2,
  size,
  size,
)!;

const templateLandmarks = CANONICAL_FACE_UVS.map((uv) => toPixels(templateUvToImage(uv)));

export const referenceFaces: Readonly<Record<ReferenceFaceName, ReferenceFace>> = {
  template: {
    imageAddress: templateAddress,
    fit: {
      landmarks: templateLandmarks,
      uvToPx: (uv) => toPixels(templateUvToImage(uv)),
      faceWidthPx: eyeDistance(templateLandmarks),
      imageW: size,
      imageH: size,
    },
    pixelToUv: ([x, y]) => templateImageToUv([x / size, y / size]),
    symmetryX: size / 2,
  },
  photo: {
    imageAddress: photoAddress,
    fit: photoFit,
    pixelToUv: photoPixelToUv,
    symmetryX: photoFit.uvToPx([0.5, 0.5])[0],
  },
};

const { sa, sb } = fitSimilarity(photoFit.landmarks);

/**
 * Reads a point off the mesh that lies over the photo. Beside the face it goes on from the nearest
 * place of the mesh, so that a stroke along the jaw doesn't jump where it leaves the face.
 */
export function photoPixelToUv(point: Vec2): Vec2 {
  const { landmarks } = photoFit;
  let nearest: NearestPlace = { distance: Number.POSITIVE_INFINITY, shares: [1, 0, 0] };
  let corners: Corners = [0, 0, 0];
  for (const triangle of meshTriangles) {
    const [a, b, c] = triangle;
    const place = nearestInTriangle(point, landmarks[a]!, landmarks[b]!, landmarks[c]!);
    if (place.distance >= nearest.distance) continue;
    nearest = place;
    corners = triangle;
    if (place.distance === 0) break;
  }
  const at = (points: readonly Vec2[], axis: 0 | 1) =>
    nearest.shares.reduce((sum, share, i) => sum + share * points[corners[i]!]![axis], 0);
  const [x, y] = [point[0] - at(landmarks, 0), point[1] - at(landmarks, 1)];
  const scale = sa * sa + sb * sb;
  return [
    at(CANONICAL_FACE_UVS, 0) + (sa * x + sb * y) / scale,
    at(CANONICAL_FACE_UVS, 1) + (sa * y - sb * x) / scale,
  ];
}

interface NearestPlace {
  readonly distance: number;
  /** What each corner has of it. */
  readonly shares: readonly [number, number, number];
}

function nearestInTriangle([x, y]: Vec2, a: Vec2, b: Vec2, c: Vec2): NearestPlace {
  const area = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
  const share = (from: Vec2, to: Vec2) =>
    ((to[0] - from[0]) * (y - from[1]) - (to[1] - from[1]) * (x - from[0])) / area;
  const inside = [share(b, c), share(c, a), share(a, b)] as const;
  if (inside.every((each) => each >= 0)) return { distance: 0, shares: inside };

  const onEdge = (from: Vec2, to: Vec2) => {
    const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
    const along = ((x - from[0]) * dx + (y - from[1]) * dy) / (dx * dx + dy * dy);
    const at = Math.min(Math.max(along, 0), 1);
    return { at, distance: Math.hypot(from[0] + dx * at - x, from[1] + dy * at - y) };
  };
  const [ab, bc, ca] = [onEdge(a, b), onEdge(b, c), onEdge(c, a)];
  const distance = Math.min(ab.distance, bc.distance, ca.distance);
  if (distance === ab.distance) return { distance, shares: [1 - ab.at, ab.at, 0] };
  if (distance === bc.distance) return { distance, shares: [0, 1 - bc.at, bc.at] };
  return { distance, shares: [ca.at, 0, 1 - ca.at] };
}
