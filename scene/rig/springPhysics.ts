/*
 * Swings a model's bones on damped springs, in degrees about each bone's own axes. The constructor
 * looks up the bones that the config's groups name and keeps for each its rest turn, offset and
 * velocity; update moves these on by one frame and writes the result to the bone. As the rest turn
 * is read at construction, an earlier instance on the same model has to be disposed of first, or
 * its swung pose would be taken for rest.
 */
import { AxesHelper, type Bone, Euler, MathUtils, type Object3D, Quaternion, Vector3 } from 'three';
import { asList, asObject, finiteOr, type JsonObject, type Vec3 } from '../../base/json';
import { jointNameOf } from './loadModel';

/** In a second. */
interface HeadMovement {
  /** In centimetres. */
  readonly velocity: Vec3;
  /** In degrees. */
  readonly angularVelocity: Vec3;
}

interface SwingingBone {
  readonly bone: Bone;
  readonly restQuaternion: Quaternion;
  /** In degrees about the bone's own axes. */
  readonly offset: Vector3;
  readonly velocity: Vector3;
  /** From 0 for the root of the chain to 1 for its tip. */
  readonly weight: number;
  readonly stiffness: number;
  readonly damping: number;
  readonly limit: number;
}

// Every frame uses these again.
const toBone = new Quaternion();
const turn = new Quaternion();
const angles = new Euler();
const target = new Vector3();
const linear = new Vector3();
const down = new Vector3();

/** Lets a model's bone groups swing with the simulated movement of the head. */
export class SpringPhysics {
  readonly #bones: readonly SwingingBone[];
  readonly #wind: number;
  readonly #gravity: number;
  #markers: readonly AxesHelper[] = [];

  constructor(
    private readonly model: Object3D,
    config: JsonObject,
  ) {
    // Of two bones with one name, the one met later wins.
    const byName = new Map<unknown, Bone>();
    model.traverse((part) => {
      if ((part as Bone).isBone) byName.set(jointNameOf(part), part as Bone);
    });
    this.#bones = asList(config.boneGroups).flatMap((group) =>
      swingingBones(group, config, byName),
    );
    this.#wind = finiteOr(config.wind, 1);
    this.#gravity = finiteOr(config.gravityScale, 0);
  }

  /**
   * While the head isn't moved by the simulation, the bones settle back to rest. Tells whether any
   * still moves.
   */
  update(seconds: number, pose: HeadMovement, isSimulated: boolean): boolean {
    if (this.#bones.length === 0) return false;
    let isMoving = false;
    const [pitchRate, yawRate, rollRate] = pose.angularVelocity;
    this.model.updateWorldMatrix(true, true);
    for (const { bone, restQuaternion, offset, velocity, ...feel } of this.#bones) {
      target.set(0, 0, 0);
      if (isSimulated) {
        // Anew for each bone: its parents have moved in this frame already.
        bone.getWorldQuaternion(toBone).invert();
        linear.set(...pose.velocity).applyQuaternion(toBone);
        down.set(0, -this.#gravity, 0).applyQuaternion(toBone);
        // For a bone that isn't turned in the world, a yaw of 60 degrees a second at wind 1 and
        // weight 1 asks for -60 about X. Wind and weight scale this part only: linear movement and
        // gravity reach even the root of a chain in full.
        target
          .set(-yawRate, -pitchRate, -rollRate * 0.5)
          .applyQuaternion(toBone)
          .multiplyScalar(this.#wind * feel.weight)
          .addScaledVector(linear, 0.1)
          .add(down);
      }
      // From here on target holds the pull: both names stand for one vector.
      const pull = target.sub(offset).multiplyScalar(feel.stiffness);
      // Judged before the step below, so the bones are moved even in the call that returns false.
      isMoving ||= !isAtRest(offset, velocity, pull, feel.limit);
      velocity.addScaledVector(pull, seconds);
      // With a damping of 8, a frame of 0.2 seconds would give a factor of -0.6 and turn the
      // velocity round; 0 just stops it.
      velocity.multiplyScalar(Math.max(0, 1 - feel.damping * seconds));
      offset.addScaledVector(velocity, seconds).clampScalar(-feel.limit, feel.limit);
      angles.set(
        MathUtils.degToRad(offset.x),
        MathUtils.degToRad(offset.y),
        MathUtils.degToRad(offset.z),
      );
      // Built from the rest turn in each frame, so that the offsets don't add up on the bone.
      bone.quaternion.copy(restQuaternion).multiply(turn.setFromEuler(angles));
    }
    return isMoving;
  }

  showMarkers(areShown: boolean): void {
    for (const marker of this.#markers) {
      marker.removeFromParent();
      marker.dispose();
    }
    this.#markers = areShown ? this.#bones.map(({ bone }) => markBone(bone)) : [];
  }

  /** Puts every bone back to where it was found. */
  dispose(): void {
    this.showMarkers(false);
    for (const { bone, restQuaternion } of this.#bones) bone.quaternion.copy(restQuaternion);
  }
}

/** In degrees: less can't be seen. */
const still = 0.01;

/**
 * A bone pressed against its limit counts as still: with a limit of 25 and a target of -60 the
 * pull would not fade, and update would return true for as long as the head turns.
 */
const isAtRest = (offset: Vector3, velocity: Vector3, pull: Vector3, limit: number): boolean =>
  (['x', 'y', 'z'] as const).every((axis) => {
    const side = Math.sign(offset[axis]);
    const isHeld =
      Math.abs(offset[axis]) >= limit && side * velocity[axis] >= 0 && side * pull[axis] >= 0;
    return isHeld || (Math.abs(velocity[axis]) < still && Math.abs(pull[axis]) < still);
  });

function swingingBones(
  group: unknown,
  config: JsonObject,
  byName: ReadonlyMap<unknown, Bone>,
): SwingingBone[] {
  const { bones, stiffness, damping, limit } = asObject(group);
  // Names without a bone drop out before the weights are given: three found bones get 0, 0.5 and
  // 1, a lone one gets 1.
  const found = asList(bones).flatMap((name) => byName.get(name) ?? []);
  return found.map((bone, index) => ({
    bone,
    restQuaternion: bone.quaternion.clone(),
    offset: new Vector3(),
    velocity: new Vector3(),
    weight: found.length === 1 ? 1 : index / (found.length - 1),
    stiffness: finiteOr(stiffness, finiteOr(config.stiffness, 0.65)),
    damping: finiteOr(damping, finiteOr(config.damping, 0.3)),
    limit: finiteOr(limit, 25),
  }));
}

function markBone(bone: Bone): AxesHelper {
  const marker = new AxesHelper(0.5);
  for (const material of [marker.material].flat()) material.depthTest = false;
  bone.add(marker);
  return marker;
}
