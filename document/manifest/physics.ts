import { asList } from '../../base/json';
import type { PhysicsConfig } from '../projectRecord';

/** A copy that shares no bone list, so that an editor's draft and the stored set-up stay apart. */
export function copyPhysics(physics: PhysicsConfig): PhysicsConfig {
  if (!Array.isArray(physics.boneGroups)) return { ...physics };
  const boneGroups = physics.boneGroups.map((group) => ({
    ...group,
    bones: [...(asList(group?.bones) as string[])],
  }));
  return { ...physics, boneGroups };
}
