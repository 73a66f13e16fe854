/*
 * Lists the material rules of each 3D model whose dissolve is driven by a trigger. The trigger is
 * read into settings once, and the texts, the health check and the notes all work from those
 * settings. Rules without a trigger object, or with a dissolve that can't move, drop out before an
 * entry is built.
 */
import { asObject, isObject, type JsonObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { joinPointer } from '../../document/manifest/pointer';
import { readRunningTrigger, type TriggerSettings } from '../triggers/faceSignalTrigger';
import { healthOf, type ReactionContext, type ReactionEntry } from './reactionEntry';
import { modelEntries, modelLabel } from './reactionLabels';
import { triggerHealthProblem } from './triggerHealth';
import { triggerDetailText, triggerNotes, triggerWhenText } from './triggerTexts';

/** Materials that a trigger reveals or hides. */
export function collectMaterialReactions(
  manifest: FilterManifest,
  { assets }: ReactionContext,
): ReactionEntry[] {
  return modelEntries(manifest).flatMap(([key, { material }]) => {
    const label = modelLabel(manifest, key, assets);
    return Object.entries(asObject(material)).flatMap(([rule, settings]): ReactionEntry[] => {
      // Each level is read through asObject, so a rule that is null or a number gives no entry
      // instead of an exception.
      const dissolve = asObject(asObject(settings).dissolve);
      const trigger = readRunningTrigger(dissolve.trigger);
      // The stored value is tested itself, because reading a missing trigger yields settings all
      // the same. An empty object does count as a trigger.
      if (!isObject(dissolve.trigger) || trigger.binding === 'none') return [];
      // Every rule holds a trigger, most of them for later.
      if (dissolve.enabled === false || dissolve.static === true) return [];
      return [
        {
          id: `material:${key}:${rule}`,
          kind: 'material',
          trigger: triggerWhenText(trigger),
          effect: revealEffect(materialPhrase(rule, label), dissolve, trigger),
          detail: triggerDetailText(trigger),
          owner: {
            route: 'layer',
            path: joinPointer('/assets', key, 'material', rule, 'dissolve', 'trigger'),
            layerRowId: `asset:${key}`,
            ref: key,
            label,
          },
          health: healthOf(triggerHealthProblem(trigger, manifest)),
          automatic: false,
          notes: triggerNotes(trigger),
        },
      ];
    });
  });
}

/** A rule covers one material, all of them, or those that fit a pattern. */
function materialPhrase(rule: string, model: string): string {
  // Has to come before the pattern test, which "*" would pass as well. "Hat*" becomes "every
  // material matching Hat*", and "Brim" becomes "the Brim material".
  if (rule === '*') return `every material on ${model}`;
  return rule.includes('*') ? `every material matching ${rule}` : `the ${rule} material`;
}

function revealEffect(target: string, dissolve: JsonObject, trigger: TriggerSettings): string {
  // A continuous trigger follows its signal, so its mode doesn't affect the text.
  if (trigger.binding === 'continuous') return `Fade ${target} in and out`;
  switch (trigger.mode) {
    case 'pingPong':
      return `Reveal ${target} and back`;
    case 'momentary':
      return `Reveal ${target} while held`;
    default:
      // Only an explicit false means that the material starts out visible and gets hidden. A
      // missing startHidden reads as "Reveal".
      return `${dissolve.startHidden === false ? 'Hide' : 'Reveal'} ${target}`;
  }
}
