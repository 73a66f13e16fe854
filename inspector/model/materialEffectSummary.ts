/*
 * Turns a material's rule into a short text: preset, dissolve and opacity each give a part or
 * nothing, and the parts that remain are joined.
 */
import { isObject } from '../../base/json';
import { readDissolve, readMaterialFx } from '../../scene/materialFx';
import { readTriggerSettings } from '../../scripting/triggers/faceSignalTrigger';

/** What a material's effects come to, in one line. */
export function materialEffectSummary(rule: unknown): string {
  if (!isObject(rule)) return 'no effects yet';
  const { preset, opacity } = readMaterialFx(rule);
  // A part that doesn't apply is `false` or undefined and is filtered out below. An opacity of
  // 0.456 reads "46% opacity"; 1 adds nothing.
  const parts = [
    preset !== 'none' && preset,
    dissolveSummary(rule),
    opacity < 1 && `${Math.round(opacity * 100)}% opacity`,
  ];
  return parts.filter(Boolean).join(' · ') || 'set up, nothing changed yet';
}

function dissolveSummary(rule: unknown): string | undefined {
  const { enabled, isStatic, trigger } = readDissolve(rule);
  if (!enabled) return undefined;
  // A static dissolve is settled before its trigger is read, so trigger settings left in the rule
  // don't change the text.
  if (isStatic) return 'dissolve';
  const { binding } = readTriggerSettings(trigger);
  if (binding === 'event') return 'reveals on a gesture';
  return binding === 'continuous' ? 'follows a signal' : 'dissolve';
}
