/*
 * Reads and edits the list under a media layer's `triggers`, in which an item pairs the name of a
 * trigger with an action. The editing functions take a manifest and return the one to use next, so
 * a caller has to carry the result on. Adding and removing also touch the filter's named triggers,
 * whereas a change of action stays within the layer. Reading fills gaps from the same table of
 * choices that supplies the default action when one is set.
 */
import { asList, nonEmptyStringOr, ownMember, stringOr } from '../../base/json';
import type { FilterManifest, ManifestPointer, MediaLayer } from '../../document/filterManifest';
import {
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../../document/manifest/pointer';
import { defaultTrigger } from '../../scripting/triggers/faceSignalTrigger';
import { addNamedTrigger, removeUnusedTrigger } from '../../scripting/triggers/namedTriggers';

export type ReactionKind = 'visibility' | 'opacity' | 'sequence';

/** What a media layer does when a named trigger fires. */
export interface MediaReaction {
  readonly when: string;
  readonly do: { readonly kind: ReactionKind; readonly op?: string };
}

interface ReactionChoice {
  readonly label: string;
  /** What the author's words call the thing that the trigger drives. */
  readonly target: string;
  /** The first one is the default. */
  readonly actions: readonly { readonly value: string; readonly label: string }[];
}

export const reactionChoices: Readonly<Record<ReactionKind, ReactionChoice>> = {
  visibility: {
    label: 'Show / hide',
    target: 'visibility',
    actions: [
      { value: 'toggle', label: 'Toggle' },
      { value: 'show', label: 'Show' },
      { value: 'hide', label: 'Hide' },
    ],
  },
  opacity: { label: 'Fade', target: 'opacity', actions: [] },
  sequence: {
    label: 'Playback',
    target: 'playback',
    actions: [
      { value: 'playPause', label: 'Play / pause' },
      { value: 'play', label: 'Play' },
      { value: 'pause', label: 'Pause' },
      { value: 'restart', label: 'Restart' },
    ],
  },
};

/**
 * Nothing is filtered out here, so a malformed item still holds its place and positions in the
 * result can serve as the `index` of the editing functions below.
 */
export function readMediaReactions({ triggers }: Partial<MediaLayer>): readonly MediaReaction[] {
  return asList(triggers).map((reaction) => {
    const action = ownMember(reaction, 'do');
    const kind = stringOr(ownMember(action, 'kind'));
    // `Object.hasOwn` keeps inherited names such as 'toString' from passing as kinds. A stored
    // kind of 'spin' reads as 'visibility' and, if it has no op, gets 'toggle'.
    const known = Object.hasOwn(reactionChoices, kind) ? (kind as ReactionKind) : 'visibility';
    // A stored op is kept even if the kind does not list it. For 'opacity', which has no actions,
    // the fallback is undefined.
    const op = nonEmptyStringOr(ownMember(action, 'op'), reactionChoices[known].actions[0]?.value);
    return { when: stringOr(ownMember(reaction, 'when')), do: { kind: known, op } };
  });
}

/** Nothing changes in a filter that takes no named triggers. */
export function addMediaReaction(manifest: FilterManifest, layer: ManifestPointer): FilterManifest {
  const stored = getAtPointer(manifest, layer);
  const id = nonEmptyStringOr(ownMember(stored, 'id'), 'layer');
  // The spread comes first so that 'event' wins over whatever binding the default trigger has.
  const trigger = { ...defaultTrigger(), binding: 'event' } as const;
  const added = addNamedTrigger(manifest, `${id}_reaction`, trigger);
  if (!added) return manifest;
  // The reaction takes the name that came back with the added trigger, not the one that was asked
  // for, so that the two agree.
  const reaction: MediaReaction = { when: added.name, do: { kind: 'visibility', op: 'toggle' } };
  const triggers = [...asList(ownMember(stored, 'triggers')), reaction];
  // The merge starts from `added.manifest`; starting from `manifest` would lose the new trigger.
  return mergeAtPointer(mergeAtPointer(added.manifest, layer, { triggers }), '/metadata', {
    faceTrackingRequired: true,
  });
}

export function setReactionAction(
  manifest: FilterManifest,
  layer: ManifestPointer,
  index: number,
  kind: ReactionKind,
  op = reactionChoices[kind].actions[0]?.value,
): FilterManifest {
  // The whole `do` is replaced, so an op of the former kind cannot linger. Changing to 'sequence'
  // without an op stores 'playPause', and changing to 'opacity' stores no op key at all.
  const action = op === undefined ? { kind } : { kind, op };
  return setAtPointer(manifest, joinPointer(layer, 'triggers', index, 'do'), action);
}

export function removeMediaReaction(
  manifest: FilterManifest,
  layer: ManifestPointer,
  index: number,
): FilterManifest {
  const list = joinPointer(layer, 'triggers');
  const reactions = asList(getAtPointer(manifest, list));
  // The reaction has to go first, so that the check for an unused trigger no longer finds it.
  // `toSpliced` works on a copy, which leaves the removed item readable in `reactions` below.
  const removed = setAtPointer(manifest, list, reactions.toSpliced(index, 1));
  return removeUnusedTrigger(removed, stringOr(ownMember(reactions[index], 'when')));
}
