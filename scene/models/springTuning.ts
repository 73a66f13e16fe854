import { asList, asObject, finiteOr, type JsonObject, stringOr, type Vec3 } from '../../base/json';
import type { SpringBoneConfig } from '../../document/projectRecord';
import type { DetectedSpringChain } from '../../gltf/springChains';

export interface SpringBoneJoint extends JsonObject {
  readonly bone: string;
  readonly stiffness?: number;
  readonly dragForce?: number;
  readonly gravityPower?: number;
  readonly gravityDir?: Vec3;
  readonly hitRadius?: number;
}

export interface SpringBoneChain extends JsonObject {
  readonly name: string;
  /** Degrees. */
  readonly limit?: number;
  /** Root first. Authored manifests may name a joint by its bone alone. */
  readonly joints: readonly (SpringBoneJoint | string)[];
  readonly center?: string;
}

/** A model's `springBones` block, which the filter's runtime simulates. */
export interface SpringBonesConfig extends SpringBoneConfig {
  readonly enabled?: boolean;
  readonly chains?: readonly SpringBoneChain[];
  readonly teleportDegrees?: number;
  readonly driverScale?: number;
  /** The sliders that tuned the chains. */
  readonly uiFeel?: {
    readonly s: number;
    readonly d: number;
    readonly g: number;
    readonly m: number;
  };
}

export type SpringChainKind = 'ear' | 'hair' | 'tail' | 'generic';

interface KindValues {
  /** Degrees. */
  readonly limit: number;
  readonly root: number;
  readonly tip: number;
  readonly drag: number;
}

const kindValues: Readonly<Record<SpringChainKind, KindValues>> = {
  ear: { limit: 30, root: 1, tip: 0.3, drag: 0.4 },
  hair: { limit: 60, root: 0.8, tip: 0.15, drag: 0.5 },
  tail: { limit: 60, root: 0.9, tip: 0.2, drag: 0.45 },
  generic: { limit: 45, root: 0.9, tip: 0.25, drag: 0.45 },
};

/** The first word found decides. */
const kindWords: readonly (readonly [string, SpringChainKind])[] = [
  ['ear', 'ear'],
  ['hair', 'hair'],
  ['bang', 'hair'],
  ['fringe', 'hair'],
  ['tail', 'tail'],
];

export function springChainKind(name: string): SpringChainKind {
  const lower = name.toLowerCase();
  return kindWords.find(([word]) => lower.includes(word))?.[1] ?? 'generic';
}

export const springChainLimit = (kind: SpringChainKind = 'generic') => kindValues[kind].limit;

/** How far along the chain a joint lies: 0 at the root, 1 at the tip. */
const alongChain = (joint: number, count: number) => (count > 1 ? joint / (count - 1) : 0);

export function springJointDefaults(
  joint: number,
  count: number,
  kind: SpringChainKind = 'generic',
): { stiffness: number; dragForce: number } {
  const { root, tip, drag } = kindValues[kind];
  return { stiffness: root + (tip - root) * alongChain(joint, count), dragForce: drag };
}

export const springChainFromDetected = ({ name, bones }: DetectedSpringChain): SpringBoneChain => ({
  name,
  limit: springChainLimit(springChainKind(name)),
  joints: bones.map((bone) => ({ bone })),
});

export const clampNumber = (value: number, min: number, max: number) =>
  Math.min(Math.max(value, min), max);

/** The slider positions at which each kind of chain gets its own values unscaled. */
export const defaultSpringFeel = { stiffness: 0.8, drag: 0.45 } as const;

const round3 = (value: number) => Math.round(value * 1000) / 1000;

/** The chain with every joint's values set anew from the sliders. */
export function tuneSpringChain(
  chain: SpringBoneChain,
  stiffness: number,
  damping: number,
  gravity: number,
): SpringBoneChain {
  const kind = springChainKind(stringOr(chain.name));
  const joints = asList(chain.joints);
  return {
    ...chain,
    limit: chain.limit ?? springChainLimit(kind),
    joints: joints.map((joint, i) => {
      const own = springJointDefaults(i, joints.length, kind);
      const stiffnessScale = stiffness / defaultSpringFeel.stiffness;
      const dragScale = damping / defaultSpringFeel.drag;
      return {
        ...(typeof joint === 'string' ? { bone: joint } : (asObject(joint) as SpringBoneJoint)),
        stiffness: round3(clampNumber(own.stiffness * stiffnessScale, 0.05, 2)),
        dragForce: round3(clampNumber(own.dragForce * dragScale, 0.05, 0.95)),
        gravityPower: round3(gravity * (0.5 + 0.5 * alongChain(i, joints.length))),
      };
    }),
  };
}

/** The slider positions behind a chain's values, as far as its root joint has any. */
export function readChainTuning({ name, joints }: JsonObject) {
  const root = asObject(asList(joints)[0]);
  const own = springJointDefaults(0, 1, springChainKind(stringOr(name)));
  const position = (value: unknown, unit: number) => round3(finiteOr(value, Number.NaN) / unit);
  return {
    stiffness: position(root.stiffness, own.stiffness / defaultSpringFeel.stiffness),
    damping: position(root.dragForce, own.dragForce / defaultSpringFeel.drag),
    gravity: position(root.gravityPower, 0.5),
  };
}
