import type { Box3 } from 'three';
import type { Vec3 } from '../../../base/json';
import { CANONICAL_FACE_VERTICES } from '../../geometry/canonicalFaceMesh';
import { faceBounds } from '../../geometry/faceLandmarks';
import { lightHandleRadius } from '../lights/handleGeometry';
import type { AxisView } from '../viewportStore';

const depths = CANONICAL_FACE_VERTICES.map(([, , z]) => z);
const centreZ = (Math.min(...depths) + Math.max(...depths)) / 2;

/** The box around the reference face, in scene units: centimetres from the head centre. */
export const faceBox = {
  centre: [
    (faceBounds.minX + faceBounds.maxX) / 2,
    (faceBounds.minY + faceBounds.maxY) / 2,
    centreZ,
  ] as Vec3,
  width: faceBounds.width,
  height: faceBounds.height,
};

/** How much of the view the face fills. */
export const faceFillFraction = 0.62;
export const freeOrbitFov = 50;
/** Nearly parallel, so that the views along an axis can be measured by eye. */
export const axisViewFov = 14;
export const axisViewDistanceFactor = 1.55;
/** Leaves room for what stands on the head. */
export const axisViewLift = 0.32 * faceBox.height;
export const orbitDistance = { min: 10, max: 200 };

/** From the aim point to the camera, and what is up for it. */
export const AXIS_VIEWS: Readonly<Record<AxisView, { readonly dir: Vec3; readonly up: Vec3 }>> = {
  front: { dir: [0, 0, 1], up: [0, 1, 0] },
  back: { dir: [0, 0, -1], up: [0, 1, 0] },
  right: { dir: [1, 0, 0], up: [0, 1, 0] },
  left: { dir: [-1, 0, 0], up: [0, 1, 0] },
  top: { dir: [0, 1, 0], up: [0, 0, -1] },
  bottom: { dir: [0, -1, 0], up: [0, 0, 1] },
};

/** The distance from which the face fills its share of the view, with a vertical angle in degrees. */
export function faceFramingDistance(fov: number, aspect: number): number {
  const slope = Math.tan((fov * Math.PI) / 360);
  const halfHeight = faceBox.height / faceFillFraction / 2;
  const halfWidth = faceBox.width / faceFillFraction / 2;
  return Math.max(halfHeight / slope, halfWidth / (slope * aspect));
}

export interface CameraPlace {
  readonly position: Vec3;
  readonly target: Vec3;
}

export function faceFitCamera(fov: number, aspect: number): CameraPlace {
  const [x, y, z] = faceBox.centre;
  return { target: [x, y, z], position: [x, y, z + faceFramingDistance(fov, aspect)] };
}

/** How much of the view the models may fill. */
const sceneFillFraction = 0.92;

/** As from which the face and the models around it are all in view; the face alone sets the least. */
export function sceneFitCamera(models: Box3, fov: number, aspect: number): CameraPlace {
  const face = faceFitCamera(fov, aspect);
  if (models.isEmpty()) return face;
  const [x, y, z] = face.target;
  const slope = Math.tan((fov * Math.PI) / 360) * sceneFillFraction;
  const distanceTo = (targetY: number) => {
    const halfWidth = Math.max(models.max.x - x, x - models.min.x);
    const halfHeight = Math.max(models.max.y - targetY, targetY - models.min.y);
    return models.max.z - z + Math.max(halfHeight, halfWidth / aspect) / slope;
  };
  const faceDistance = face.position[2] - z;
  if (distanceTo(y) <= faceDistance) return face;
  const [top, bottom] = [y + faceBox.height / 2, y - faceBox.height / 2];
  const middle = (Math.max(models.max.y, top) + Math.min(models.min.y, bottom)) / 2;
  const distance = Math.max(faceDistance, distanceTo(middle));
  return { target: [x, middle, z], position: [x, middle, z + distance] };
}

/** The same view from far enough away to have all light handles in it. */
export function lightsCamera(fov: number, aspect: number, now: CameraPlace): CameraPlace {
  const halfAngle = Math.atan(Math.tan((fov * Math.PI) / 360) * Math.min(aspect, 1));
  const reach = lightHandleRadius + 2;
  const away = now.position.map((value, axis) => value - now.target[axis]!);
  const farther = Math.max(1, reach / Math.sin(halfAngle) / Math.hypot(...away));
  const position = now.target.map((value, axis) => value + away[axis]! * farther);
  return { target: now.target, position: position as unknown as Vec3 };
}

export function axisViewCamera(view: AxisView, aspect: number): CameraPlace {
  const { dir } = AXIS_VIEWS[view];
  const distance = faceFramingDistance(axisViewFov, aspect) * axisViewDistanceFactor;
  const [x, y, z] = faceBox.centre;
  const target: Vec3 = [x, y + (dir[1] === 0 ? axisViewLift : 0), z];
  const position = target.map((value, axis) => value + dir[axis]! * distance);
  return { target, position: position as unknown as Vec3 };
}
