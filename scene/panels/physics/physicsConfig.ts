import { asList, asObject, finiteOr, stringOr } from '../../../base/json';
import { copyPhysics } from '../../../document/manifest/physics';
import type { PhysicsConfig } from '../../../document/projectRecord';

/** Bones that swing together, from the root to the tip. */
export interface PhysicsBoneGroup {
  readonly name: string;
  readonly bones: readonly string[];
  readonly stiffness?: number;
  readonly damping?: number;
  /** In degrees. */
  readonly limit?: number;
}

export const defaultPhysicsConfig = (): PhysicsConfig => ({
  enabled: true,
  solver: 'spring',
  gravityScale: 0,
  stiffness: 0.65,
  damping: 0.3,
  wind: 0,
  boneGroups: [],
});

/** What the panel shows; reading it writes no missing value. */
export function readPhysics(config: PhysicsConfig | undefined) {
  const physics = asObject(config);
  return {
    isOn: physics.enabled === true,
    solver: physics.solver === 'verlet' ? 'verlet' : 'spring',
    gravityScale: finiteOr(physics.gravityScale, 0),
    stiffness: finiteOr(physics.stiffness, 0.65),
    damping: finiteOr(physics.damping, 0.3),
    wind: finiteOr(physics.wind, 0),
    notes: stringOr(physics.notes),
    groups: asList(physics.boneGroups)
      .map(asObject)
      .map(
        (group): PhysicsBoneGroup => ({
          ...group,
          name: stringOr(group.name),
          bones: asList(group.bones).filter((bone) => typeof bone === 'string'),
        }),
      ),
  };
}

/** A block of its own, with the changes laid over the one there is or over a new one. */
export const patchPhysics = (
  config: PhysicsConfig | undefined,
  patch: Partial<PhysicsConfig>,
): PhysicsConfig => copyPhysics({ ...(config ?? defaultPhysicsConfig()), ...patch });

export const parseBoneList = (text: string): string[] =>
  text
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);
