import { Matrix4, Quaternion, Vector3 } from 'three';
import { CANONICAL_FACE_VERTICES } from '../../../../scene/geometry/canonicalFaceMesh';
import type { Landmarks } from '../../tracking/trackingMessages';

/** Of the camera that pictures are taken with, as far as anyone can tell. */
const cameraFieldOfView = 63;

/** The points between brows and mouth hold still whatever the face does. */
const steadyPoints = CANONICAL_FACE_VERTICES.flatMap(([, y], point) =>
  y > -2.2 && y < 3.4 ? [point] : [],
);
const modelPoints = steadyPoints.map((point) => new Vector3(...CANONICAL_FACE_VERTICES[point]!));
const modelCentre = centreOf(modelPoints);
const modelSpread = spreadOf(modelPoints, modelCentre);

export const focalLengthFor = (height: number) =>
  height / 2 / Math.tan((cameraFieldOfView * Math.PI) / 360);

/** Where the head is, and through it the way from a landmark to its place on the head. */
export interface HeadPose {
  /** From centimetres around the head's centre to those in front of the camera, which looks along -z. */
  readonly matrix: Matrix4;
  /** At the distance of the face. */
  readonly pixelsPerCentimetre: number;
  /** A landmark's place in centimetres around the head's centre, as on the canonical face. */
  placeOnHead(point: number): Vector3;
}

export function findHeadPose(landmarks: Landmarks, width: number, height: number): HeadPose {
  const focalLength = focalLengthFor(height);
  const see = (point: number) => {
    const z = -landmarks[point * 3 + 2]! * width;
    // The picture shows near points larger; the landmarks' depth knows nothing of that.
    const smaller = 1 - z / focalLength;
    const x = (landmarks[point * 3]! - 0.5) * width;
    const y = (0.5 - landmarks[point * 3 + 1]!) * height;
    return new Vector3(x * smaller, y * smaller, z);
  };
  const seen = steadyPoints.map(see);
  const centre = centreOf(seen);
  const pixelsPerCentimetre = spreadOf(seen, centre) / modelSpread;
  const turn = bestRotation(seen, centre);
  const place = centre
    .divideScalar(pixelsPerCentimetre)
    .sub(modelCentre.clone().applyQuaternion(turn));
  place.z -= focalLength / pixelsPerCentimetre;
  const matrix = new Matrix4().compose(place, turn, new Vector3(1, 1, 1));
  const back = matrix.clone().invert();
  return {
    matrix,
    pixelsPerCentimetre,
    placeOnHead(point) {
      const ahead = see(point).divideScalar(pixelsPerCentimetre);
      ahead.z -= focalLength / pixelsPerCentimetre;
      return ahead.applyMatrix4(back);
    },
  };
}

function centreOf(points: readonly Vector3[]): Vector3 {
  const sum = points.reduce((total, point) => total.add(point), new Vector3());
  return sum.divideScalar(points.length);
}

function spreadOf(points: readonly Vector3[], centre: Vector3): number {
  const squares = points.reduce((total, point) => total + point.distanceToSquared(centre), 0);
  return Math.sqrt(squares / points.length);
}

/** The turn that brings the model's points closest to those seen, by Horn's method. */
function bestRotation(seen: readonly Vector3[], centre: Vector3): Quaternion {
  const s = new Float64Array(9);
  for (const [at, point] of seen.entries()) {
    const from = modelPoints[at]!.clone().sub(modelCentre).toArray();
    const to = point.clone().sub(centre).toArray();
    for (let row = 0; row < 3; row += 1) {
      for (let column = 0; column < 3; column += 1) {
        s[row * 3 + column]! += from[row]! * to[column]!;
      }
    }
  }
  const [xx, xy, xz, yx, yy, yz, zx, zy, zz] = s as unknown as [
    number,
    number,
    number,
    number,
    number,
    number,
    number,
    number,
    number,
  ];
  const n = [
    [xx + yy + zz, yz - zy, zx - xz, xy - yx],
    [yz - zy, xx - yy - zz, xy + yx, zx + xz],
    [zx - xz, xy + yx, yy - xx - zz, yz + zy],
    [xy - yx, zx + xz, yz + zy, zz - xx - yy],
  ];
  const [w, x, y, z] = largestEigenvector(n);
  return new Quaternion(x, y, z, w);
}

/** By repeated multiplication; the shift makes the largest eigenvalue the largest in size too. */
function largestEigenvector(matrix: readonly (readonly number[])[]): readonly number[] {
  const shift = Math.hypot(...matrix.flat());
  let vector = [1, 0.01, 0.01, 0.01];
  for (let round = 0; round < 80; round += 1) {
    const next = matrix.map(
      (row, at) => row.reduce((sum, part, i) => sum + part * vector[i]!, 0) + shift * vector[at]!,
    );
    const length = Math.hypot(...next);
    if (!(length > 0)) return vector;
    vector = next.map((part) => part / length);
  }
  return vector;
}

/** The camera that the pose is seen from, for a picture of the given width over height. */
export function cameraProjection(aspect: number): Matrix4 {
  const [near, far] = [1, 2000];
  const top = near * Math.tan((cameraFieldOfView * Math.PI) / 360);
  return new Matrix4().makePerspective(-top * aspect, top * aspect, top, -top, near, far);
}
