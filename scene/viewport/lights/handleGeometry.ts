import type { Vec3 } from '../../../base/json';
import { roundToDecimals } from '../../../ui/controls/snapToStep';

/** All handles stand on a sphere around the head, in scene units. */
export const lightHandleRadius = 22;

/** From 0 to 1: how large and bright a light's handle is. */
export const handleStrength = (intensity: number) => Math.min(Math.max(intensity / 4, 0), 1);

const steepest = 85;

/** Moves a light around the head and up, by degrees; short of the top, where all sides meet. */
export function turnDirection([x, y, z]: Vec3, around: number, up: number): Vec3 {
  const side = Math.atan2(x, z) + (around * Math.PI) / 180;
  const height = (Math.atan2(y, Math.hypot(x, z)) * 180) / Math.PI + up;
  const tilt = (Math.min(Math.max(height, -steepest), steepest) * Math.PI) / 180;
  return roundDirection([
    Math.sin(side) * Math.cos(tilt),
    Math.sin(tilt),
    Math.cos(side) * Math.cos(tilt),
  ]);
}

/** As the filter stores it. */
export const roundDirection = (direction: Vec3) =>
  direction.map((value) => roundToDecimals(value, 2)) as unknown as Vec3;
