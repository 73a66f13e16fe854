/*
 * Writes a new face-driven reaction into a filter manifest and returns the resulting manifest with
 * a pointer to the added part. Nothing is stored here, so the caller has to save that manifest
 * before the pointer leads anywhere. Material triggers are set at a fixed place inside the
 * dissolve block, while pass and layer reactions go to the end of a list. Both ways finish by
 * requiring face tracking.
 */
import { asList, asObject, isObject, nonEmptyStringOr } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../../document/filterManifest';
import {
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../../document/manifest/pointer';
import type { FaceSignalTrigger } from '../triggers/faceSignalTrigger';
import { addNamedTrigger } from '../triggers/namedTriggers';

export interface AddedReaction {
  readonly manifest: FilterManifest;
  /** Where the new reaction stands. */
  readonly pointer: ManifestPointer;
}

/** A gesture that nobody makes by accident. */
const startingTrigger: FaceSignalTrigger = {
  binding: 'event',
  gesture: 'longBlink',
  mode: 'toggle',
};

/** Lets a trigger reveal a model's materials; the rule "*" means all of them. */
export function addMaterialDissolveTrigger(
  manifest: FilterManifest,
  {
    assetKey,
    rule = '*',
    binding = 'event',
  }: {
    readonly assetKey: string;
    readonly rule?: string;
    readonly binding?: 'event' | 'continuous';
  },
): AddedReaction {
  const dissolve = joinPointer('/assets', assetKey, 'material', rule, 'dissolve');
  const pointer = joinPointer(dissolve, 'trigger');
  // An existing block is merged into, so a stored startHidden keeps its value. A missing or
  // malformed one is replaced by a new block that starts hidden.
  const hasDissolve = isObject(getAtPointer(manifest, dissolve));
  const enabled = hasDissolve
    ? // A static one holds its progress, whatever the trigger does.
      mergeAtPointer(manifest, dissolve, { enabled: true, static: false })
    : setAtPointer(manifest, dissolve, { enabled: true, startHidden: true });
  const trigger = binding === 'event' ? startingTrigger : { binding, signal: 'jawOpen' };
  // The trigger lies inside the dissolve block, so it must be written after that block exists.
  return { manifest: withFaceTracking(setAtPointer(enabled, pointer, trigger)), pointer };
}

export function addPassTrigger(
  manifest: FilterManifest,
  { passIndex, uniform }: { readonly passIndex: number; readonly uniform: string },
): AddedReaction {
  // The caller must pass a uniform that suits the pass, as it isn't checked here.
  const list = joinPointer('/chain/passes', passIndex, 'triggers');
  return append(manifest, list, { ...startingTrigger, uniform });
}

/** Null when the filter has no room for a named trigger. */
export function addMediaLayerReaction(
  manifest: FilterManifest,
  { layerIndex, animated }: { readonly layerIndex: number; readonly animated: boolean },
): AddedReaction | null {
  const { id } = asObject(asList(manifest.layers)[layerIndex]);
  const base = `${nonEmptyStringOr(id, 'layer')}_reaction`;
  // The layer has to refer to added.name, and the append has to build on added.manifest, or the
  // named trigger would be lost.
  const added = addNamedTrigger(manifest, base, startingTrigger);
  return (
    added &&
    append(added.manifest, joinPointer('/layers', layerIndex, 'triggers'), {
      when: added.name,
      do: animated ? { kind: 'sequence', op: 'playPause' } : { kind: 'visibility', op: 'toggle' },
    })
  );
}

/**
 * The old length is the new item's index: with two items in the list, the pointer ends in "/2".
 */
function append(manifest: FilterManifest, list: ManifestPointer, item: object): AddedReaction {
  const items = asList(getAtPointer(manifest, list));
  return {
    manifest: withFaceTracking(setAtPointer(manifest, list, [...items, item])),
    pointer: joinPointer(list, items.length),
  };
}

/** Without it no signal reaches any trigger. */
function withFaceTracking(manifest: FilterManifest): FilterManifest {
  return mergeAtPointer(manifest, '/metadata', { faceTrackingRequired: true });
}
