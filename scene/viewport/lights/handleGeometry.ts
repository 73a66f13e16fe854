import type { Vec3 } from '../../../base/json';
import { roundToDecimals } from '../../../ui/controls/snapToStep';

/** All handles stand on a sphere around the head, in scene units. */
export const lightHandleRadius = 22;

export function normaliseDirection([x, y, z]: Vec3): Vec3 {
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}

/** From 0 to 1: how large and bright a light's handle is. */
export const handleStrength = (intensity: number) => Math.min(Math.max(intensity / 4, 0), 1);

const steepest = 85;

/** Moves a light around the head and up, by degrees; short of the top, where all sides meet. */
export function turnDirection(direction: Vec3, around: number, up: number): Vec3 {
  const [x, y, z] = normaliseDirection(direction);
  const side = Math.atan2(x, z) + (around * Math.PI) / 180;
  const height = (Math.asin(y) * 180) / Math.PI + up;
  const tilt = (Math.min(Math.max(height, -steepest), steepest) * Math.PI) / 180;
  return roundDirection([
    Math.sin(side) * Math.cos(tilt),
    Math.sin(tilt),
    Math.cos(side) * Math.cos(tilt),
  ]);
}

const roundDirection = (direction: Vec3) =>
  direction.map((value) => roundToDecimals(value, 2)) as unknown as Vec3;

export interface Ray {
  readonly origin: Vec3;
  /** Of length 1. */
  readonly direction: Vec3;
}

/** Where on the handles' sphere a ray points, as the filter stores a direction. */
export function pickHandleDirection({ origin, direction }: Ray): Vec3 {
  const [ox, oy, oz] = origin;
  const [dx, dy, dz] = direction;
  const b = ox * dx + oy * dy + oz * dz;
  const c = ox * ox + oy * oy + oz * oz - lightHandleRadius ** 2;
  const reach = b * b - c;
  // A ray that misses the sphere counts where it comes closest to the head.
  const half = Math.sqrt(Math.max(reach, 0));
  const near = -b - half;
  const t = reach < 0 ? -b : near > 0 ? near : -b + half;
  return roundDirection(normaliseDirection([ox + t * dx, oy + t * dy, oz + t * dz]));
}
