import { ownMember } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../../document/filterManifest';
import { getAtPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { defaultTrigger } from '../../scripting/triggers/faceSignalTrigger';
import { addNamedTrigger, removeUnusedTrigger } from '../../scripting/triggers/namedTriggers';

/** What a trigger does to a model's clip. */
export const CLIP_TRIGGER_ACTIONS = [
  { value: 'playPause', label: 'Play / pause' },
  { value: 'play', label: 'Play' },
  { value: 'restart', label: 'Restart' },
  { value: 'reverse', label: 'Reverse' },
  { value: 'pause', label: 'Pause' },
] as const;

/**
 * Starts the clip on a new trigger instead of on load. The older form named a mere signal, which
 * makes way. Nothing changes in a filter that takes no named triggers.
 */
export function startClipOnTrigger(
  manifest: FilterManifest,
  animation: ManifestPointer,
): FilterManifest {
  const added = addNamedTrigger(manifest, 'clip_trigger', {
    ...defaultTrigger(),
    binding: 'event',
  });
  if (!added) return manifest;
  const current = getAtPointer(manifest, animation);
  const isOlderForm = Boolean(ownMember(current, 'trigger'));
  const turnsAround = isOlderForm && ownMember(current, 'type') === 'toggle_direction';
  const started = mergeAtPointer(added.manifest, animation, {
    when: added.name,
    action: turnsAround ? 'reverse' : 'playPause',
    autoplay: false,
    ...(isOlderForm && { trigger: undefined, type: undefined }),
  });
  return mergeAtPointer(started, '/metadata', { faceTrackingRequired: true });
}

export function startClipOnLoad(
  manifest: FilterManifest,
  animation: ManifestPointer,
): FilterManifest {
  const name = ownMember(getAtPointer(manifest, animation), 'when');
  const released = mergeAtPointer(manifest, animation, {
    when: undefined,
    action: undefined,
    autoplay: true,
  });
  return typeof name === 'string' ? removeUnusedTrigger(released, name) : released;
}
