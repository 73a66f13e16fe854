/*
 * Derives the head's speeds by comparing each pose with the one kept from the update before.
 */
import { Euler, MathUtils, type Matrix4, Quaternion, Vector3 } from 'three';
import type { Vec3 } from '../../../../base/json';

const still: Vec3 = [0, 0, 0];

/** How fast the head moves and turns, in centimetres and degrees a second. */
export class HeadMovement {
  velocity: Vec3 = still;
  angularVelocity: Vec3 = still;
  private readonly place = new Vector3();
  private readonly turn = new Quaternion();
  private isKnown = false;

  update(pose: Matrix4 | null, seconds: number): void {
    // Forgetting the old pose makes the next one a mere starting point, so a face that comes back
    // elsewhere doesn't count as a jump.
    if (!pose) {
      this.isKnown = false;
      this.velocity = still;
      this.angularVelocity = still;
      return;
    }
    const place = new Vector3().setFromMatrixPosition(pose);
    const turn = new Quaternion().setFromRotationMatrix(pose);
    if (this.isKnown && seconds > 0) {
      this.velocity = place.clone().sub(this.place).divideScalar(seconds).toArray();
      // The new turn times the inverse of the old leaves the turn between them: 2 degrees in 0.04
      // seconds make 50 a second.
      const { x, y, z } = new Euler().setFromQuaternion(turn.clone().multiply(this.turn.invert()));
      this.angularVelocity = [x, y, z].map(
        (angle) => MathUtils.radToDeg(angle) / seconds,
      ) as unknown as Vec3;
    }
    this.place.copy(place);
    this.turn.copy(turn);
    this.isKnown = true;
  }
}
