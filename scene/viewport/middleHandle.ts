import { type Object3D, Vector3 } from 'three';
import type { TransformControls } from 'three/addons/controls/TransformControls.js';

/** Of what is drawn in the middle, where the handles reach to 0.5. */
const drawnRadius = 0.09;

const middle = new Vector3();

/**
 * Gives the middle handle to whoever points at it. By themselves the handles go by what is nearest to
 * the camera, which is the invisible grip around an axis that points there.
 */
export function preferMiddleHandle(handles: TransformControls): void {
  handles.getHelper().traverse((part) => {
    if (part.name === 'XYZ') preferOver(part);
  });
}

function preferOver(part: Object3D): void {
  const { raycast } = part;
  part.raycast = (raycaster, found) => {
    const before = found.length;
    raycast.call(part, raycaster, found);
    part.getWorldPosition(middle);
    const radius = drawnRadius * part.matrixWorld.getMaxScaleOnAxis();
    if (raycaster.ray.distanceToPoint(middle) > radius) return;
    for (const hit of found.slice(before)) hit.distance = 0;
  };
}
