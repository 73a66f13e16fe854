import { Matrix4, Vector3 } from 'three';
import { asObject, finiteOr } from '../../../../base/json';
import type { HandReading } from '../sight/handReading';
import { focalLengthFor } from '../sight/headPose';

/** From the wrist to the middle finger's knuckle, in centimetres. */
const palmLength = 9.5;
const [wrist, indexKnuckle, middleKnuckle, littleKnuckle] = [0, 5, 9, 17];

/**
 * The place in front of the camera of a model that is worn on a part of the hand: along the part
 * lies its y axis, and its front looks at the camera from whichever side the hand is seen.
 */
export function placeOnHand(
  anchor: unknown,
  { points }: HandReading,
  width: number,
  height: number,
): Matrix4 {
  const { startLandmark, endLandmark, position, scale } = asObject(anchor);
  const focalLength = focalLengthFor(height);
  const see = (landmark: number) => {
    const z = -points[landmark * 3 + 2]! * width;
    const smaller = 1 - z / focalLength;
    const x = (points[landmark * 3]! - 0.5) * width;
    return new Vector3(x * smaller, (0.5 - points[landmark * 3 + 1]!) * height * smaller, z);
  };
  const [start, end] = [see(finiteOr(startLandmark, 13)), see(finiteOr(endLandmark, 14))];
  const pixelsPerCentimetre = see(wrist).distanceTo(see(middleKnuckle)) / palmLength || 1;
  const along = end.clone().sub(start).normalize();
  const front = see(indexKnuckle).sub(see(littleKnuckle)).cross(along).normalize();
  if (front.z < 0) front.negate();
  const place = start.lerp(end, finiteOr(position, 0.42)).divideScalar(pixelsPerCentimetre);
  place.z -= focalLength / pixelsPerCentimetre;
  const size = finiteOr(scale, 1);
  return new Matrix4()
    .makeBasis(along.clone().cross(front), along, front)
    .scale(new Vector3(size, size, size))
    .setPosition(place);
}
