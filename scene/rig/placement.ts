import { MathUtils, type Object3D } from 'three';
import type { Vec3 } from '../../base/json';
import type { ModelTransform } from '../../document/manifest/modelEntries';
import { roundToDecimals } from '../../ui/controls/snapToStep';
import type { AnchorOffsets } from '../geometry/faceAnchor';

const each = (
  [x, y, z]: Vec3,
  change: (value: number, axis: 0 | 1 | 2) => number,
): [number, number, number] => [change(x, 0), change(y, 1), change(z, 2)];

/** Puts a model where the filter says, within its pin. */
export function placeModel(
  model: Object3D,
  { position, rotation, scale }: ModelTransform,
  offsets: AnchorOffsets,
): void {
  model.position.set(...each(position, (value, axis) => value + offsets.position[axis]));
  model.rotation.set(
    ...each(rotation, (value, axis) => MathUtils.degToRad(value + offsets.rotation[axis])),
    'ZYX',
  );
  model.scale.set(...scale);
}

/** Where a model stands, as the filter stores it. */
export function readPlacement(model: Object3D, offsets: AnchorOffsets): ModelTransform {
  const { position, rotation, scale } = model;
  return {
    position: each([position.x, position.y, position.z], (value, axis) =>
      roundToDecimals(value - offsets.position[axis], 1),
    ),
    rotation: each([rotation.x, rotation.y, rotation.z], (value, axis) =>
      roundToDecimals(MathUtils.radToDeg(value) - offsets.rotation[axis], 0),
    ),
    scale: each([scale.x, scale.y, scale.z], roundScale),
  };
}

/** To thousandths, but a tiny model keeps its size: rounded to nothing, it would be gone. */
function roundScale(scale: number): number {
  return Math.abs(scale) < 0.01 ? Number(scale.toPrecision(2)) : roundToDecimals(scale, 3);
}
