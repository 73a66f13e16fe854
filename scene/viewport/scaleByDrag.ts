import { MathUtils, type PerspectiveCamera, Quaternion, Vector3 } from 'three';
import type { TransformControls } from 'three/addons/controls/TransformControls.js';

/** Where the pointer went down and where it is, from the object's place, in the scene's space. */
interface DragPoints {
  readonly pointStart: Vector3;
  readonly pointEnd: Vector3;
}

/** How far the handles reach, as a share of the way from the middle to the top of the view. */
const reachInView = 0.2375;

const right = new Vector3();
const up = new Vector3();
const from = new Vector3();
const way = new Vector3();
const rotation = new Quaternion();

/**
 * Lets an object's size follow the way that a handle is dragged: outwards or, for the one in the
 * middle, up and to the right makes it larger. By themselves the handles compare distances from the
 * object's centre, which are next to nothing for the middle one and change sign behind the centre.
 */
export function scaleByDrag(handles: TransformControls): void {
  const before = new Vector3();
  handles.addEventListener('mouseDown', () => before.copy(handles.object.scale));
  handles.addEventListener('objectChange', () => {
    const { object, mode, axis } = handles;
    if (mode !== 'scale' || !axis) return;
    const camera = handles.camera as PerspectiveCamera;
    const { pointStart, pointEnd } = handles as unknown as DragPoints;
    way.subVectors(pointEnd, pointStart);
    if (axis === 'XYZ') {
      camera.matrixWorld.extractBasis(right, up, from);
      way.setScalar(way.dot(right) + way.dot(up));
    } else {
      object.getWorldQuaternion(rotation).invert();
      from.copy(pointStart).applyQuaternion(rotation);
      way.applyQuaternion(rotation);
      for (const [index, name] of ['X', 'Y', 'Z'].entries()) {
        const outwards = from.getComponent(index) < 0 ? -1 : 1;
        way.setComponent(index, axis.includes(name) ? way.getComponent(index) * outwards : 0);
      }
    }
    const distance = object.getWorldPosition(from).distanceTo(camera.position);
    way.divideScalar(distance * Math.tan(MathUtils.degToRad(camera.fov / 2)) * reachInView);
    object.scale.set(growth(way.x), growth(way.y), growth(way.z)).multiply(before);
  });
}

/** Twice as large at one reach outwards, half as large at one inwards, and never nothing. */
const growth = (reaches: number) => (reaches < 0 ? 1 / (1 - reaches) : 1 + reaches);
