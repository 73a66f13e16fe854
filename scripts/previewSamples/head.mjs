/**
 * A head in space, so that drawn features move like those of a turning face. Units are half a face's
 * width: x to the right, y down, z towards the viewer, from the middle between the ears.
 */

/**
 * @typedef {{ yaw: number, pitch: number, roll: number, x: number, y: number, scale: number }} HeadPose
 * @typedef {[x: number, y: number] | [x: number, y: number, depth: number]} FacePoint
 */

const skull = { width: 1.1, height: 1.62, depth: 1.12 };
const viewerDistance = 9;

/** How far the face stands out at a place. */
function surface(x, y) {
  const rest = 1 - (x / skull.width) ** 2 - ((y - 0.1) / skull.height) ** 2;
  return skull.depth * Math.sqrt(Math.max(0, rest));
}

/** @param {HeadPose} pose */
export function createHead(pose) {
  const [sinYaw, cosYaw] = [Math.sin(pose.yaw), Math.cos(pose.yaw)];
  const [sinPitch, cosPitch] = [Math.sin(pose.pitch), Math.cos(pose.pitch)];
  const [sinRoll, cosRoll] = [Math.sin(pose.roll), Math.cos(pose.roll)];

  const place = (x, y, z) => {
    const turnedX = x * cosYaw + z * sinYaw;
    const turnedZ = z * cosYaw - x * sinYaw;
    const noddedY = y * cosPitch + turnedZ * sinPitch;
    const noddedZ = turnedZ * cosPitch - y * sinPitch;
    const size = (pose.scale * viewerDistance) / (viewerDistance - noddedZ);
    return [
      pose.x + (turnedX * cosRoll - noddedY * sinRoll) * size,
      pose.y + (turnedX * sinRoll + noddedY * cosRoll) * size,
    ];
  };

  return {
    scale: pose.scale,
    roll: pose.roll,
    /** A point of space. */
    place,
    /** A point on the face, or `depth` above it. */
    onFace: ([x, y, depth = 0]) => place(x, y, surface(x, y) + depth),
  };
}
