/*
 * Turns reshape values into a function that tells where a point of the picture goes. reshapeMove
 * finds the fields by id and has placeField lay them out in pixels once for this face; the
 * returned function then runs per point and adds up the pushes of the fields that reach it. Points
 * are given in parts of the picture's width and height.
 */
import { reshapeKeys } from '../../../../face/beauty/reshapeParameters';
import type { MovePlace } from '../gl/warpGrid';
import type { FaceReading } from '../sight/faceReading';
import { type ReshapeField, reshapeFields } from './reshapeFields';

/** A field where it lies in the picture, in pixels along the face's own axes. */
interface PlacedField {
  readonly x: number;
  readonly y: number;
  readonly reachX: number;
  readonly reachY: number;
  readonly shiftX: number;
  readonly shiftY: number;
  readonly growX: number;
  readonly growY: number;
  readonly turn: number;
}

/** How the reshape values move the picture around this face; null when they leave it as it is. */
export function reshapeMove(
  values: ReadonlyMap<number, number>,
  face: FaceReading,
  width: number,
  height: number,
): MovePlace | null {
  const box = face.box(width, height);
  // placeField relies on this check when it reads face.pose. Ids without a key add no field, so a
  // map of unknown ids gives a move that leaves points in place.
  if (!box || !face.pose || values.size === 0) return null;
  const fields = [...values].flatMap(([id, value]) => {
    const key = reshapeKeys[id];
    return key
      ? reshapeFields[key].map((field) => placeField(field, value, face, width, height))
      : [];
  });
  const [cos, sin] = [Math.cos(box.roll), Math.sin(box.roll)];
  return (x, y, to) => {
    let [movedX, movedY] = [0, 0];
    for (const field of fields) {
      const [right, down] = [x * width - field.x, y * height - field.y];
      const across = right * cos + down * sin;
      const along = down * cos - right * sin;
      const distance = (across / field.reachX) ** 2 + (along / field.reachY) ** 2;
      if (distance >= 1) continue;
      // Falls smoothly from 1 at the centre to 0 at the rim: halfway out, distance is 0.25 and
      // share 0.75² = 0.5625.
      const share = (1 - distance) ** 2;
      movedX += share * (field.shiftX + across * field.growX + along * field.turn);
      movedY += share * (field.shiftY + along * field.growY - across * field.turn);
    }
    to.x = x + (movedX * cos - movedY * sin) / width;
    to.y = y + (movedX * sin + movedY * cos) / height;
  };
}

function placeField(
  field: ReshapeField,
  value: number,
  face: FaceReading,
  width: number,
  height: number,
): PlacedField {
  const { matrix, pixelsPerCentimetre: size } = face.pose!;
  const mean = (axis: 0 | 1) =>
    field.at.reduce((sum, point) => sum + face.points2D[point * 2 + axis]!, 0) / field.at.length;
  const out = (field.out ?? 0) * value;
  // What comes out of the face moves the way the face looks, and looks larger.
  const [lookX, lookY] = [matrix.elements[8]!, matrix.elements[9]!];
  // The floor of 10 keeps the divisor positive and bounds the growth: an out of 0.8 gives 0.08 at
  // most, and 0.02 at a distance of 40.
  const nearer = out / Math.max(10, -matrix.elements[14]!);
  // The table counts y upwards and the picture downwards, hence the minus on shiftY.
  return {
    x: mean(0) * width,
    y: mean(1) * height,
    reachX: field.reach[0] * size,
    reachY: field.reach[1] * size,
    shiftX: ((field.shift?.[0] ?? 0) * value + lookX * out) * size,
    shiftY: -((field.shift?.[1] ?? 0) * value + lookY * out) * size,
    growX: (field.grow?.[0] ?? 0) * value + nearer,
    growY: (field.grow?.[1] ?? 0) * value + nearer,
    turn: (field.turn ?? 0) * value,
  };
}
