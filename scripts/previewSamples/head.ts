/**
 * A head in space, so that drawn features move like those of a turning face. Units are half a face's
 * width: x to the right, y down, z towards the viewer, from the middle between the ears.
 */
export type SpacePoint = readonly [x: number, y: number, z: number];
/** A place on the face, and how far it stands out from there. */
export type FacePoint = readonly [x: number, y: number, depth?: number];
/** In pixels. */
export type PicturePoint = [x: number, y: number];

/** Angles are in radians, the rest in pixels. */
export interface HeadPose {
  readonly yaw: number;
  readonly pitch: number;
  readonly roll: number;
  readonly x: number;
  readonly y: number;
  readonly scale: number;
}

export interface Head {
  readonly scale: number;
  place(point: SpacePoint): PicturePoint;
  onFace(point: FacePoint): PicturePoint;
}

const skull = { width: 1.1, height: 1.62, depth: 1.12 };
const viewerDistance = 9;

export function createHead({ yaw, pitch, roll, x: left, y: top, scale }: HeadPose): Head {
  const [sinYaw, cosYaw] = [Math.sin(yaw), Math.cos(yaw)];
  const [sinPitch, cosPitch] = [Math.sin(pitch), Math.cos(pitch)];
  const [sinRoll, cosRoll] = [Math.sin(roll), Math.cos(roll)];

  const place = ([x, y, z]: SpacePoint): PicturePoint => {
    const turnedX = x * cosYaw + z * sinYaw;
    const turnedZ = z * cosYaw - x * sinYaw;
    const noddedY = y * cosPitch + turnedZ * sinPitch;
    const noddedZ = turnedZ * cosPitch - y * sinPitch;
    const size = (scale * viewerDistance) / (viewerDistance - noddedZ);
    return [
      left + (turnedX * cosRoll - noddedY * sinRoll) * size,
      top + (turnedX * sinRoll + noddedY * cosRoll) * size,
    ];
  };
  return {
    scale,
    place,
    onFace: ([x, y, depth = 0]) => place([x, y, surface(x, y) + depth]),
  };
}

function surface(x: number, y: number): number {
  const rest = 1 - (x / skull.width) ** 2 - ((y - 0.1) / skull.height) ** 2;
  return skull.depth * Math.sqrt(Math.max(0, rest));
}
