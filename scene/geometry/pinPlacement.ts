import { Matrix4, Quaternion, Vector3 } from 'three';
import type { Vec3 } from '../../base/json';
import { resolveAnchorFrame } from './anchorFrames';
import { type AnchorOffsets, anchorOffsets, followsSurfaceTilt } from './faceAnchor';
import { KEY_LANDMARKS, landmarkPosition } from './faceLandmarks';

/** Where a model's pin stands on the head. */
export interface PinPlacement {
  readonly position: Vec3;
  /** None leaves the model's own rotation as it is. */
  readonly orientation: Quaternion | undefined;
  /** Added to the model's place and rotation within the pin. */
  readonly offsets: AnchorOffsets;
}

export function pinPlacement(anchor: unknown): PinPlacement {
  const frame = resolveAnchorFrame(anchor);
  if (!frame) {
    const noseTip = landmarkPosition(KEY_LANDMARKS.NOSE_TIP)!;
    return {
      position: anchor === 'canonical' ? [0, 0, 0] : noseTip,
      orientation: undefined,
      offsets: anchorOffsets(undefined),
    };
  }
  const [tangent, bitangent, normal] = frame.basis.map((axis) => new Vector3(...axis));
  const turn = new Matrix4().makeBasis(tangent!, bitangent!, normal!);
  return {
    position: frame.position,
    orientation: followsSurfaceTilt(anchor)
      ? new Quaternion().setFromRotationMatrix(turn)
      : undefined,
    offsets: anchorOffsets(anchor),
  };
}
