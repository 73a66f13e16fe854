/*
 * Reads, prunes and tunes the spring bones stored in a model's manifest entry, which hold chains
 * of joints. Both reading and tuning pass through mapJoints, so joints stored as bare bone names
 * come out as objects. Tuning works straight on the chains at their pointer, while pruning
 * rewrites the model's springs as a whole.
 */
import { asList, asObject, finiteOr, isObject, type JsonObject } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import type { ProjectAsset, SpringBoneConfig } from '../projectRecord';
import { findModelEntry, setModelSpringBones } from './modelEntries';
import { getAtPointer, joinPointer, merge, setAtPointer } from './pointer';
import type { AssetReference } from './projectFiles';

export interface SpringJointParams {
  readonly frequencyHz?: number;
  readonly dampingRatio?: number;
}

const jointDefaults = { frequencyHz: 2, dampingRatio: 0.4 };

/** A copy of a model's spring bones in today's form. */
export function readSpringBones(
  manifest: FilterManifest,
  model: AssetReference,
): SpringBoneConfig | undefined {
  const stored = findModelEntry(manifest, model)?.entry.springBones;
  if (!isObject(stored)) return undefined;
  // The threshold is an older name for the same setting: it is taken out of the copy and used only
  // where teleportDegrees is null or missing.
  const { teleportRotationThreshold, ...springBones } = stored;
  return merge(
    { ...springBones, chains: mapJoints(stored.chains, (joint) => ({ ...joint })) },
    { teleportDegrees: springBones.teleportDegrees ?? teleportRotationThreshold },
  );
}

/** Leaves out the chains that name a bone which the model lacks. */
export function keepSpringsOfBones(manifest: FilterManifest, model: ProjectAsset): FilterManifest {
  const springs = readSpringBones(manifest, model);
  const bones: ReadonlySet<unknown> = new Set(model.rigBones);
  const chains = asList(springs?.chains).map(asObject);
  // One unknown bone drops its whole chain. A chain without joints stays, as `every` holds for an
  // empty list.
  const kept = chains.filter(({ joints }) =>
    asList(joints).every((joint) => bones.has(asObject(joint).bone)),
  );
  // This also covers a model without springs, where both lists are empty.
  if (kept.length === chains.length) return manifest;
  return setModelSpringBones(
    manifest,
    model,
    kept.length > 0 ? { ...springs, chains: kept } : null,
  );
}

/** Gives every joint of the model the same spring. */
export function setSpringJointParams(
  manifest: FilterManifest,
  model: ManifestPointer,
  params: SpringJointParams,
): FilterManifest {
  const pointer = joinPointer(model, 'springBones', 'chains');
  const chains = getAtPointer(manifest, pointer);
  // Without a chains array there is nothing to tune, and the manifest must not gain an empty
  // block.
  if (!Array.isArray(chains)) return manifest;
  return setAtPointer(
    manifest,
    pointer,
    mapJoints(chains, (joint) => merge(joint, params)),
  );
}

/** `authored` means that every joint has a frequency of its own. */
export function readSpringJointParams(
  manifest: FilterManifest,
  model: ManifestPointer,
): { frequencyHz: number; dampingRatio: number; authored: boolean } {
  const chains = asList(getAtPointer(manifest, joinPointer(model, 'springBones', 'chains')));
  const joints = chains.flatMap((chain) => asList(asObject(chain).joints)).map(asObject);
  // The first joint with a finite frequency speaks for the model; with none, the result is 2 and
  // 0.4.
  const tuned = joints.filter((joint) => Number.isFinite(joint.frequencyHz));
  // The check for more than zero keeps `authored` false for a model without joints, where 0 === 0
  // would hold.
  return {
    frequencyHz: finiteOr(tuned[0]?.frequencyHz, jointDefaults.frequencyHz),
    dampingRatio: finiteOr(tuned[0]?.dampingRatio, jointDefaults.dampingRatio),
    authored: tuned.length > 0 && tuned.length === joints.length,
  };
}

/** New chains with every joint changed; older manifests name a joint by its bone alone. */
function mapJoints(chains: unknown, change: (joint: JsonObject) => JsonObject): JsonObject[] {
  return asList(chains).map((chain) => ({
    ...asObject(chain),
    joints: asList(asObject(chain).joints).map((joint) =>
      change(typeof joint === 'string' ? { bone: joint } : asObject(joint)),
    ),
  }));
}
