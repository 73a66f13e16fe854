import { MathUtils, type Object3D, Vector3 } from 'three';
import type { GizmoMode } from '../../scene/viewport/viewportStore';

type Axis = 'x' | 'y' | 'z';

const directions: Readonly<Record<string, readonly [Axis, 1 | -1]>> = {
  ArrowLeft: ['x', -1],
  ArrowRight: ['x', 1],
  ArrowDown: ['y', -1],
  ArrowUp: ['y', 1],
  PageDown: ['z', -1],
  PageUp: ['z', 1],
};

const units: Readonly<Record<Axis, Vector3>> = {
  x: new Vector3(1, 0, 0),
  y: new Vector3(0, 1, 0),
  z: new Vector3(0, 0, 1),
};

/** One step is a millimetre, a degree or a hundredth of the size. */
const changes: Readonly<Record<GizmoMode, (asset: Object3D, axis: Axis, steps: number) => void>> = {
  translate: ({ position }, axis, steps) => {
    position[axis] += steps / 1000;
  },
  rotate: (asset, axis, steps) => {
    asset.rotateOnWorldAxis(units[axis], MathUtils.degToRad(steps));
  },
  scale: ({ scale }, axis, steps) => {
    scale[axis] *= 1.01 ** steps;
  },
};

interface KeyPress {
  readonly key: string;
  readonly shiftKey: boolean;
}

/** Does with a key what the handles do; false when the key means nothing here. */
export function nudgeAsset(asset: Object3D, mode: GizmoMode, { key, shiftKey }: KeyPress): boolean {
  const direction = directions[key];
  if (!direction) return false;
  const [axis, sign] = direction;
  changes[mode](asset, axis, sign * (shiftKey ? 10 : 1));
  return true;
}
