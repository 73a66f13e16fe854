import type { Vec2 } from '../../document/filterManifest';
import { CANONICAL_FACE_UVS } from '../../scene/geometry/canonicalFaceMesh';
import {
  mirrorReshapeCentre,
  mirrorReshapeDir,
  type Reshape2dAsset,
  type Reshape2dStroke,
} from './reshape2dAsset';

/** A face placed on one image; everything but `uvToPx`'s argument is in pixels. */
export interface FaceFit {
  /** In the canonical face's order. */
  readonly landmarks: readonly Vec2[];
  readonly uvToPx: (uv: Vec2) => Vec2;
  readonly faceWidthPx: number;
  readonly imageW: number;
  readonly imageH: number;
}

/** The scaled turn that lays the canonical face's texture space over an image. */
export interface SimilarityFit {
  readonly sa: number;
  readonly sb: number;
  readonly pbx: number;
  readonly pby: number;
  readonly qbx: number;
  readonly qby: number;
}

/** The i-th source point moves to the i-th destination, both in texture space. */
export interface ReshapeControlPoints {
  readonly src: readonly Vec2[];
  readonly dst: readonly Vec2[];
}

/** Where the knots of a net over the image lie, and where they move; x and y in turn, row by row. */
export interface ReshapeWarpGrid {
  readonly cols: number;
  readonly rows: number;
  readonly w: number;
  readonly h: number;
  readonly srcXY: Float32Array;
  readonly dstXY: Float32Array;
}

export const reshapeDragGain = 4.5;
export const reshapeBloatGain = 0.5;
/** In canonical face widths. */
export const reshapeMlsRadius = 0.14;
/** Of the canonical face's extent. */
export const reshapeFrameMargin = 0.08;
const frameDivisions = 8;
const movedThreshold = 0.00001;

/** The forehead and the upper sides: they stay, while the jaw and the chin may follow a stroke. */
export const reshapeAnchorLandmarks: readonly number[] = [
  10, 338, 297, 332, 284, 251, 389, 356, 454, 323, 93, 234, 127, 162, 21, 54, 103, 67, 109,
];

const landmarkCount = CANONICAL_FACE_UVS.length;

export function eyeDistance(points: readonly Vec2[]): number {
  const middle = (a: number, b: number): Vec2 => [
    (points[a]![0] + points[b]![0]) / 2,
    (points[a]![1] + points[b]![1]) / 2,
  ];
  const [left, right] = [middle(33, 133), middle(362, 263)];
  return Math.hypot(right[0] - left[0], right[1] - left[1]);
}

/** Stroke radii are counted in this unit. */
export const canonicalFaceWidth = Math.max(0.0001, eyeDistance(CANONICAL_FACE_UVS));

/** Places the face that the engine tracked; nothing when it is incomplete or too small. */
export function fitDetectedLandmarks(
  data: ArrayLike<number>,
  count: number,
  width: number,
  height: number,
): FaceFit | undefined {
  if (count < landmarkCount || data.length < landmarkCount * 2) return undefined;
  const landmarks = CANONICAL_FACE_UVS.map(
    (_, k): Vec2 => [data[k * 2]! * width, data[k * 2 + 1]! * height],
  );
  if (!landmarks.every((point) => point.every(Number.isFinite))) return undefined;
  const faceWidthPx = eyeDistance(landmarks);
  if (!(faceWidthPx > 1)) return undefined;
  const uvToPx = ([u, v]: Vec2): Vec2 => {
    let [x, y, sum] = [0, 0, 0];
    CANONICAL_FACE_UVS.forEach(([pointU, pointV], k) => {
      const weight = 1 / ((u - pointU) ** 2 + (v - pointV) ** 2 + 0.000001);
      x += weight * landmarks[k]![0];
      y += weight * landmarks[k]![1];
      sum += weight;
    });
    return [x / sum, y / sum];
  };
  return { landmarks, uvToPx, faceWidthPx, imageW: width, imageH: height };
}

export const reshapeFalloff = (x: number): number => (x < 1 ? (1 - x * x) ** 2 : 0);

/** Adds what one stroke does to the landmarks' displacements. */
export function applyStrokeDisplacement(
  { brush, centre, radius, strength, dir }: Reshape2dStroke,
  weight: number,
  displacements: [number, number][],
): void {
  const reach = Math.max(0.0001, radius * canonicalFaceWidth);
  const amount = brush === 'drag' ? weight * reshapeDragGain : strength * weight;
  if (amount === 0) return;
  const outward = (brush === 'bloat' ? 1 : -1) * amount * reshapeBloatGain * reach;
  CANONICAL_FACE_UVS.forEach(([pointU, pointV], k) => {
    const [u, v] = [pointU - centre.u, pointV - centre.v];
    const distance = Math.hypot(u, v);
    const share = reshapeFalloff(distance / reach);
    if (share === 0) return;
    const displacement = displacements[k]!;
    if (brush === 'drag') {
      displacement[0] += (dir?.u ?? 0) * amount * share;
      displacement[1] += (dir?.v ?? 0) * amount * share;
    } else if (distance > 0.00001) {
      displacement[0] += (u / distance) * outward * share;
      displacement[1] += (v / distance) * outward * share;
    }
  });
}

/** Empty when the asset moves nothing. */
export function reshapeControlPoints(asset: Reshape2dAsset): ReshapeControlPoints {
  const displacements = CANONICAL_FACE_UVS.map((): [number, number] => [0, 0]);
  for (const { intensity, symmetric, strokes } of asset.features) {
    for (const stroke of strokes) {
      applyStrokeDisplacement(stroke, intensity / 100, displacements);
      if (symmetric) applyStrokeDisplacement(mirrored(stroke), intensity / 100, displacements);
    }
  }
  const isMoved = (k: number) => Math.hypot(...displacements[k]!) > movedThreshold;
  const moved = [...displacements.keys()].filter(isMoved);
  if (moved.length === 0) return { src: [], dst: [] };
  const anchors = reshapeAnchorLandmarks.filter((k) => !isMoved(k));
  const fixed = [...anchors.map((k) => CANONICAL_FACE_UVS[k]!), ...framePoints];
  const target = (k: number): Vec2 => {
    const [u, v] = CANONICAL_FACE_UVS[k]!;
    return [u + displacements[k]![0], v + displacements[k]![1]];
  };
  return {
    src: [...moved.map((k) => CANONICAL_FACE_UVS[k]!), ...fixed],
    dst: [...moved.map(target), ...fixed],
  };
}

const mirrored = (stroke: Reshape2dStroke): Reshape2dStroke => ({
  ...stroke,
  centre: mirrorReshapeCentre(stroke.centre),
  ...(stroke.dir && { dir: mirrorReshapeDir(stroke.dir) }),
});

/** Keeps the picture around the face where it is. */
const framePoints: readonly Vec2[] = (() => {
  const span = (axis: 0 | 1) => {
    const values = CANONICAL_FACE_UVS.map((uv) => uv[axis]);
    const [least, most] = [Math.min(...values), Math.max(...values)];
    const margin = (most - least) * reshapeFrameMargin;
    return { start: least - margin, end: most + margin };
  };
  const [across, down] = [span(0), span(1)];
  const step = ({ start, end }: typeof across, i: number) =>
    start + ((end - start) * i) / frameDivisions;
  const points: Vec2[] = [];
  for (let i = 0; i <= frameDivisions; i += 1) {
    points.push([step(across, i), down.start], [step(across, i), down.end]);
  }
  for (let i = 1; i < frameDivisions; i += 1) {
    points.push([across.start, step(down, i)], [across.end, step(down, i)]);
  }
  return points;
})();

/** The least-squares fit of the canonical face to an image's landmarks. */
export function fitSimilarity(landmarks: readonly Vec2[]): SimilarityFit {
  const points = CANONICAL_FACE_UVS.slice(0, landmarks.length);
  const mean = (list: readonly Vec2[], axis: 0 | 1) =>
    points.reduce((sum, _, k) => sum + list[k]![axis], 0) / points.length;
  const [pbx, pby] = [mean(points, 0), mean(points, 1)];
  const [qbx, qby] = [mean(landmarks, 0), mean(landmarks, 1)];
  let [along, across, norm] = [0, 0, 0];
  points.forEach(([u, v], k) => {
    const [px, py] = [u - pbx, v - pby];
    const [qx, qy] = [landmarks[k]![0] - qbx, landmarks[k]![1] - qby];
    along += px * qx + py * qy;
    across += px * qy - py * qx;
    norm += px * px + py * py;
  });
  norm = Math.max(norm, 1e-12);
  return { sa: along / norm, sb: across / norm, pbx, pby, qbx, qby };
}

/**
 * Moves a point as the control points around it move, after "Image deformation using moving least
 * squares" (Schaefer, McPhail and Warren, 2006), its variant of similarities. The sums are expanded,
 * so that one pass over the control points is enough.
 */
export function mlsWarpPoint(
  [x, y]: Vec2,
  src: readonly Vec2[],
  dst: readonly Vec2[],
  epsilon: number,
): Vec2 {
  if (src.length === 0) return [x, y];
  let [total, px, py, qx, qy, norm, real, imaginary] = [0, 0, 0, 0, 0, 0, 0, 0];
  for (let b = 0; b < src.length; b += 1) {
    // Relative to the point itself, which keeps the differences exact.
    const [sx, sy] = [src[b]![0] - x, src[b]![1] - y];
    const [dx, dy] = [dst[b]![0] - x, dst[b]![1] - y];
    const distance = sx * sx + sy * sy;
    const weight = 1 / (distance + epsilon);
    total += weight;
    px += weight * sx;
    py += weight * sy;
    qx += weight * dx;
    qy += weight * dy;
    norm += weight * distance;
    real += weight * (dx * sx + dy * sy);
    imaginary += weight * (dy * sx - dx * sy);
  }
  const spread = Math.max(norm - (px * px + py * py) / total, 0.000001);
  const turnX = (real - (qx * px + qy * py) / total) / spread;
  const turnY = (imaginary - (qy * px - qx * py) / total) / spread;
  const [vx, vy] = [-px / total, -py / total];
  return [x + qx / total + vx * turnX - vy * turnY, y + qy / total + vx * turnY + vy * turnX];
}

/** The picture's border may leave it, but not move inwards, which would tear a gap. */
function keepCovered(from: number, shift: number, length: number): number {
  if (from === 0) return Math.min(shift, 0);
  return from === length ? Math.max(from + shift, length) : from + shift;
}

export function buildReshapeWarpGrid(
  asset: Reshape2dAsset,
  { landmarks, imageW, imageH }: FaceFit,
  cols = 40,
  rows = 40,
): ReshapeWarpGrid {
  const srcXY = new Float32Array(2 * (cols + 1) * (rows + 1));
  for (let n = 0; n < srcXY.length / 2; n += 1) {
    srcXY[n * 2] = ((n % (cols + 1)) / cols) * imageW;
    srcXY[n * 2 + 1] = (Math.floor(n / (cols + 1)) / rows) * imageH;
  }
  const dstXY = srcXY.slice();
  const { src, dst } = reshapeControlPoints(asset);
  if (src.length > 0) {
    const { sa, sb, pbx, pby, qbx, qby } = fitSimilarity(landmarks);
    const inverse = 1 / Math.max(sa * sa + sb * sb, 1e-12);
    const epsilon = (reshapeMlsRadius * canonicalFaceWidth) ** 2;
    for (let at = 0; at < srcXY.length; at += 2) {
      const [x, y] = [srcXY[at]! - qbx, srcXY[at + 1]! - qby];
      const u = pbx + inverse * (sa * x + sb * y);
      const v = pby + inverse * (sa * y - sb * x);
      const [warpedU, warpedV] = mlsWarpPoint([u, v], src, dst, epsilon);
      const right = sa * (warpedU - u) - sb * (warpedV - v);
      const down = sb * (warpedU - u) + sa * (warpedV - v);
      dstXY[at] = keepCovered(srcXY[at]!, right, imageW);
      dstXY[at + 1] = keepCovered(srcXY[at + 1]!, down, imageH);
    }
  }
  return { cols, rows, w: imageW, h: imageH, srcXY, dstXY };
}
