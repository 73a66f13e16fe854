/*
 * Finds the first reason a trigger could not fire. Faults in the trigger's own settings are tested
 * before the filter-wide face tracking flag, so an author sees what is wrong with this trigger
 * first.
 */
import type { FilterManifest } from '../../document/filterManifest';
import type { TriggerSettings } from '../triggers/faceSignalTrigger';
import { unfedSignalValues } from '../triggers/signals';

/** Why a trigger can't fire on the device; undefined when it can. */
export function triggerHealthProblem(
  { binding, gesture, signal }: TriggerSettings,
  { metadata }: FilterManifest,
): string | undefined {
  if (unfedSignalValues.has(signal)) {
    return `Nothing in the filter ever assigns ${signal}, so it reads the same value on every frame and this can never fire. Pick a blendshape, an eye gesture, faceFound or faceLost instead.`;
  }
  // A continuous trigger has nothing but its signal to follow, so an empty one can't work.
  if (binding === 'continuous' && signal === '') {
    return 'This trigger names no signal, so the runtime resolves it as unavailable and holds progress at 0 forever. Name a blendshape or one of the derived signals.';
  }
  // Only a raw gesture needs a named signal. A wink or a long blink with an empty signal passes
  // this test and goes on to the face tracking check.
  if (binding === 'event' && gesture === 'raw' && signal === '') {
    return 'A raw gesture reads the signal you name, and this one names none — so it resolves as unavailable and never fires. Name a signal, or pick wink, longBlink or doubleBlink, which read the eyelids directly.';
  }
  // Triggers of both bindings depend on this flag. Anything but true, a missing metadata block
  // included, falls through to the reason below.
  if (metadata?.faceTrackingRequired === true) return undefined;
  return 'Face tracking is off, so no signal ever reaches this. The host only delivers landmarks, the face transform and blendshape scores to a filter that sets metadata.faceTrackingRequired. Any reaction to the face that you make with “Add reaction” turns it on.';
}
