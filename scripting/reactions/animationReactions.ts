/*
 * Turns the animation block of each 3D model into reaction entries that say what starts the clip,
 * or why nothing does. The facts that a model's entries share are gathered once in a ModelClip.
 * From these, clipEntries picks an autoplay entry, an entry for what else starts the clip, or
 * both. A named trigger is looked up in the manifest and checked for health, while the older
 * trigger field is judged by its own text. The entry helper then fills in the defaults.
 */
import {
  booleanOr,
  isObject,
  type JsonObject,
  nonEmptyStringOr,
  ownMember,
  stringOr,
} from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { joinPointer } from '../../document/manifest/pointer';
import { humanizeId } from '../../document/stack/humanizeId';
import { readRunningTrigger } from '../triggers/faceSignalTrigger';
import { namedTriggersOf } from '../triggers/namedTriggers';
import {
  healthOf,
  healthy,
  type ReactionContext,
  type ReactionEntry,
  type ReactionOwner,
} from './reactionEntry';
import { modelEntries, modelLabel } from './reactionLabels';
import { triggerHealthProblem } from './triggerHealth';
import { triggerNotes, triggerWhenText } from './triggerTexts';

/**
 * What the entries of one model have in common. The detail and notes here are defaults that entry
 * combines with an entry's own.
 */
interface ModelClip {
  readonly key: string;
  readonly animation: JsonObject;
  /** "the Wave clip on Hat" */
  readonly clip: string;
  readonly model: string;
  readonly owner: ReactionOwner;
  readonly detail?: string;
  readonly notes: readonly string[];
}

/** Clips of models, with what starts them. */
export function collectAnimationReactions(
  manifest: FilterManifest,
  { assets }: ReactionContext,
): ReactionEntry[] {
  return modelEntries(manifest).flatMap(([key, { animation }]) => {
    // A model without an animation object has nothing to start, so it gives no entries, not even
    // an idle one.
    if (!isObject(animation)) return [];
    const model = modelLabel(manifest, key, assets);
    const path = joinPointer('/assets', key, 'animation');
    const clip: ModelClip = {
      key,
      animation,
      model,
      clip: clipPhrase(animation),
      owner: { route: 'layer', path, layerRowId: `asset:${key}`, ref: key, label: model },
      detail: playbackDetail(animation),
      notes: isObject(animation.condition)
        ? [
            'The `condition` block is parsed by nobody — the renderer never reads it, so it changes nothing on device.',
          ]
        : [],
    };
    return clipEntries(clip, manifest);
  });
}

function clipEntries(model: ModelClip, manifest: FilterManifest): ReactionEntry[] {
  const { animation, clip } = model;
  const legacyTrigger = stringOr(animation.trigger);
  // Without a boolean autoplay, the clip starts by itself unless the old trigger field is set. So
  // {} autoplays and { trigger: "blink" } doesn't. A named trigger in "when" has no say here: {
  // when: "a" } gives both an autoplay and a "when" entry.
  const autoplays = booleanOr(animation.autoplay, legacyTrigger === '');
  const entries: ReactionEntry[] = [];
  if (autoplays) {
    entries.push(
      entry(model, 'autoplay', {
        trigger: 'The filter starts',
        effect: `Play ${clip} on ${model.model}`,
      }),
    );
  }
  const when = stringOr(animation.when);
  // A named trigger wins, so when both fields are set the old one gets no entry.
  if (when) entries.push(namedTriggerEntry(model, when, manifest));
  else if (legacyTrigger) entries.push(legacyEntry(model, legacyTrigger));
  else if (!autoplays) {
    // Reached only when autoplay is explicitly false, because without a trigger it defaults to
    // true.
    entries.push(
      entry(model, 'idle', {
        trigger: 'Nothing',
        effect: `${clip} on ${model.model} never plays`,
        health: healthOf(
          'Autoplay is off and no trigger is set, so nothing ever starts this clip. Turn autoplay on, or give it the blink trigger.',
        ),
      }),
    );
  }
  return entries;
}

/**
 * The part keeps ids apart within a model, as in "animation:hat:when". The entry's own values are
 * spread over the defaults, so a caller can replace health or detail. Notes come after the spread
 * because they are joined, not replaced.
 */
function entry(
  { key, owner, detail, notes }: ModelClip,
  part: string,
  own: Pick<ReactionEntry, 'trigger' | 'effect'> & Partial<ReactionEntry>,
): ReactionEntry {
  return {
    id: `animation:${key}:${part}`,
    kind: 'animation',
    detail,
    owner,
    health: healthy,
    automatic: false,
    ...own,
    notes: [...notes, ...(own.notes ?? [])],
  };
}

const actionVerbs: ReadonlyMap<string, string> = new Map([
  ['play', 'Play'],
  ['pause', 'Pause'],
  ['playPause', 'Play or pause'],
  ['restart', 'Restart'],
  ['reverse', 'Reverse'],
]);

function namedTriggerEntry(
  model: ModelClip,
  when: string,
  manifest: FilterManifest,
): ReactionEntry {
  // A missing action counts as playPause. One that the verb table doesn't know is still listed,
  // with "Drive" as its verb.
  const action = nonEmptyStringOr(model.animation.action, 'playPause');
  const effect = `${actionVerbs.get(action) ?? 'Drive'} ${model.clip} on ${model.model}`;
  // Looks at own members only, so a clip that waits for "constructor" is reported as undeclared
  // instead of finding what objects inherit.
  const stored = ownMember(namedTriggersOf(manifest), when);
  if (!isObject(stored)) {
    const reason = `This clip reacts to “${when}”, which is not declared in "triggers". Nothing matches it, so the clip never starts.`;
    return entry(model, 'when', { trigger: humanizeId(when), effect, health: healthOf(reason) });
  }
  const trigger = readRunningTrigger(stored);
  // A binding of "none" gets a reason of its own before the general check. If that check finds no
  // problem, the reason stays undefined and healthOf makes the entry healthy.
  const problem =
    trigger.binding === 'none'
      ? 'The trigger’s binding is “none”, so the runtime skips it and it never fires. Choose what drives it.'
      : triggerHealthProblem(trigger, manifest);
  return entry(model, 'when', {
    trigger: triggerWhenText(trigger),
    effect,
    health: healthOf(problem),
    notes: triggerNotes(trigger),
  });
}

/** Before there were named triggers, a clip knew only the blink. */
function legacyEntry(model: ModelClip, trigger: string): ReactionEntry {
  const { animation, clip } = model;
  // The one pairing treated as working. Every other value falls through to an entry with a reason
  // against it.
  if (trigger === 'blink' && animation.type === 'toggle_direction') {
    return entry(model, 'trigger', {
      trigger: 'Any blink',
      effect: `Reverse ${clip} on ${model.model}`,
      detail: 'plays it backwards, then forwards again',
      notes: ['This reads a raw blink, which fires 15-20 times a minute involuntarily.'],
    });
  }
  const reason =
    trigger === 'blink'
      ? `The renderer only acts on a blink trigger when \`type\` is "toggle_direction"; with anything else the branch does nothing. Autoplay is off because a trigger is set, so ${clip} never plays.`
      : `“blink” is the only animation trigger the renderer reads, and this says “${trigger}”. Nothing matches it — and declaring a trigger also turns autoplay off, so the clip never plays at all.`;
  // The explicit undefined for detail clears the shared playback text, which entry would otherwise
  // keep.
  return entry(model, 'trigger', {
    trigger: trigger === 'blink' ? 'Any blink' : humanizeId(trigger),
    effect: `Was meant to start ${clip} on ${model.model}`,
    detail: undefined,
    health: healthOf(reason),
  });
}

function clipPhrase({ clip }: JsonObject): string {
  // Tested by type so that clip 0 is named "clip 0" and not taken for a missing one.
  if (typeof clip === 'number') return `clip ${clip}`;
  return stringOr(clip) ? `the ${clip} clip` : 'the animation';
}

function playbackDetail(animation: JsonObject): string | undefined {
  const { loop, holdLastFrame, speed, playbackSpeed } = animation;
  const parts: string[] = [];
  // A missing loop counts as looping, and holdLastFrame matters only once loop is false. With loop
  // false, holdLastFrame true and speed 2 the text is "holds the last pose · 2x"; with loop false
  // alone there is none.
  if (loop !== false) parts.push('loops');
  else if (holdLastFrame) parts.push('holds the last pose');
  // playbackSpeed counts only when speed is null or undefined.
  const rate = speed ?? playbackSpeed;
  if (typeof rate === 'number' && rate !== 1) parts.push(`${rate}x`);
  return parts.join(' · ') || undefined;
}
