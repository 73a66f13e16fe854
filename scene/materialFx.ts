/*
 * Reads and edits the effect rules of a model's materials, which are kept as plain JSON keyed by
 * target. The readers accept any value and fill gaps field by field, while the editors copy the
 * rule and lay changes over it, leaving their input untouched. Dissolve changes run through
 * patchDissolve and then patchRule, which supply a whole default where the dissolve or the rule is
 * no object. When several targets fit one material, the order of the keys matters, so edits to the
 * map preserve it.
 */
import {
  asObject,
  finiteOr,
  isObject,
  type JsonObject,
  ownMember,
  type Vec3,
  vec3Or,
} from '../base/json';
import {
  defaultTrigger,
  type FaceSignalTrigger,
  readTriggerSettings,
} from '../scripting/triggers/faceSignalTrigger';

/** Material rules by target: a material's name, a pattern with one star at an end, or "*". */
export type MaterialRules = JsonObject;

/** The rule for every material of the model. */
export const allMaterialsKey = '*';

/** More noise than this hides the front of a planar or radial dissolve. */
export const mostWipeNoise = 0.9;
/**
 * Takes the place of a noise mix above the limit when the mode changes to another than noise; a
 * new dissolve starts with it too.
 */
export const wipeNoiseMix = 0.3;

/**
 * A function rather than a constant, so that each new rule gets its own arrays and trigger object.
 */
export const defaultDissolve = (): JsonObject => ({
  enabled: false,
  mode: 'noise',
  axis: [0, 1, 0],
  center: [0.5, 0.5, 0.5],
  noiseMix: wipeNoiseMix,
  noiseScale: 6,
  edgeWidth: 0.08,
  glowWidth: 0.07,
  edgeGain: 3,
  edgeColor: [0.25, 1, 0.45],
  invert: false,
  startHidden: true,
  static: true,
  progress: 1,
  trigger: defaultTrigger(),
});

export const defaultMaterialFx = (): JsonObject => ({
  preset: 'none',
  alphaMode: 'inherit',
  opacity: 1,
  rimColor: [0.55, 0.85, 1],
  rimPower: 3.2,
  rimStrength: 0,
  dissolve: defaultDissolve(),
});

/** What a stored rule means; fields that it lacks count otherwise than in a new rule. */
export function readMaterialFx(rule: unknown) {
  // Any string passes as preset or alpha mode, known or not. The rim colour has no fallback here:
  // without a usable one it stays undefined, whereas a new rule brings a colour.
  const { preset, alphaMode, opacity, rimStrength, rimPower, rimColor } = asObject(rule);
  return {
    preset: typeof preset === 'string' ? preset : 'none',
    alphaMode: typeof alphaMode === 'string' ? alphaMode : 'inherit',
    opacity: finiteOr(opacity, 1),
    rimStrength: finiteOr(rimStrength, 0),
    rimPower: finiteOr(rimPower, 3.2),
    rimColor: vec3Or(rimColor, undefined),
  };
}

export type DissolveMode = 'noise' | 'planar' | 'radial';

/**
 * Gives complete settings for any input, including a rule without a dissolve.
 */
export function readDissolve(rule: unknown) {
  const stored = asObject(asObject(rule).dissolve);
  const trigger = isObject(stored.trigger) ? (stored.trigger as FaceSignalTrigger) : undefined;
  // Any binding other than "none" counts as driven, so "event" does as well as "continuous".
  const isDriven = readTriggerSettings(trigger).binding !== 'none';
  const mode: DissolveMode =
    stored.mode === 'planar' || stored.mode === 'radial' ? stored.mode : 'noise';
  // An absent noise mix means 1 here, not the 0.3 of a new dissolve. A stored boolean decides
  // isStatic by itself; only without one is it the opposite of isDriven. Stored data can therefore
  // read as both static and driven, or as neither.
  return {
    enabled: stored.enabled === true,
    mode,
    axis: vec3Or<Vec3>(stored.axis, [0, 1, 0]),
    center: vec3Or<Vec3>(stored.center, [0.5, 0.5, 0.5]),
    noiseMix: finiteOr(stored.noiseMix, 1),
    noiseScale: finiteOr(stored.noiseScale, 6),
    edgeWidth: finiteOr(stored.edgeWidth, 0.08),
    glowWidth: finiteOr(stored.glowWidth, 0.07),
    edgeGain: finiteOr(stored.edgeGain, 3),
    edgeColor: vec3Or(stored.edgeColor, undefined),
    invert: stored.invert === true,
    startHidden: stored.startHidden !== false,
    isStatic: typeof stored.static === 'boolean' ? stored.static : !isDriven,
    progress: finiteOr(stored.progress, 1),
    trigger,
    isDriven,
  };
}

export type Dissolve = ReturnType<typeof readDissolve>;

/** The rule with changes laid over it, or over a new one. */
export const patchRule = (rule: unknown, patch: JsonObject): JsonObject => ({
  ...(isObject(rule) ? rule : defaultMaterialFx()),
  ...patch,
});

/**
 * The patch is shallow. A partly filled dissolve gains only the patched fields, while a rule
 * without one gets the full default below the patch.
 */
export function patchDissolve(rule: unknown, patch: JsonObject): JsonObject {
  const { dissolve } = asObject(rule);
  const stored = isObject(dissolve) ? dissolve : defaultDissolve();
  return patchRule(rule, { dissolve: { ...stored, ...patch } });
}

const storedTrigger = (rule: unknown): JsonObject => {
  const { trigger } = asObject(asObject(rule).dissolve);
  return isObject(trigger) ? trigger : defaultTrigger();
};

/**
 * Merges the trigger before handing it on, because patchDissolve replaces nested objects whole and
 * would drop the trigger's other fields.
 */
export const patchDissolveTrigger = (rule: unknown, patch: JsonObject): JsonObject =>
  patchDissolve(rule, { trigger: { ...storedTrigger(rule), ...patch } });

/** A held dissolve and one that the face drives exclude each other. */
export function setDissolveStatic(rule: unknown, isStatic: boolean): JsonObject {
  const { isDriven } = readDissolve(rule);
  const binding = isStatic ? 'none' : 'continuous';
  // The binding changes only where it contradicts the new state: holding a driven dissolve sets
  // "none", and releasing an undriven one sets "continuous". Otherwise this is false and spreads
  // to nothing, so releasing a dissolve bound to "event" keeps "event".
  const trigger = isStatic === isDriven && { trigger: { ...storedTrigger(rule), binding } };
  return patchDissolve(rule, { static: isStatic, ...trigger });
}

export function setDissolveMode(rule: unknown, mode: string): JsonObject {
  const drownsInNoise = mode !== 'noise' && readDissolve(rule).noiseMix > mostWipeNoise;
  return patchDissolve(rule, { mode, ...(drownsInNoise && { noiseMix: wipeNoiseMix }) });
}

/** The rules without the target's, or with another one in its place; nothing when none is left. */
export function withRule(
  rules: MaterialRules | undefined,
  target: string,
  rule: JsonObject | null,
): MaterialRules | undefined {
  // Setting a key that a Map already has keeps its position, and a new key goes last. That matters
  // because winningTarget lets the last fitting pattern win.
  const entries = new Map(Object.entries(asObject(rules)));
  if (rule) entries.set(target, rule);
  else entries.delete(target);
  return entries.size > 0 ? Object.fromEntries(entries) : undefined;
}

export const ruleFor = (rules: MaterialRules | undefined, target: string): unknown =>
  ownMember(rules, target);

/**
 * Matching is case-sensitive. A first star at the start compares the ending and a single star at
 * the end compares the beginning; with the star anywhere else the whole target must equal the
 * name.
 */
function matchesMaterial(target: string, material: string): boolean {
  const star = target.indexOf('*');
  if (target === allMaterialsKey) return true;
  if (star === 0) return material.endsWith(target.slice(1));
  if (star > 0 && star === target.length - 1) return material.startsWith(target.slice(0, -1));
  return target === material;
}

/**
 * The targets stand in the order of the rules and include the winner.
 */
export interface MaterialConflict {
  readonly material: string;
  readonly targets: readonly string[];
  readonly winner: string;
}

/** The rule that counts for a material: its own name's, else the last one that fits. */
export function winningTarget(targets: readonly string[], material: string): string | undefined {
  const matching = targets.filter((target) => matchesMaterial(target, material));
  // A target with a star anywhere ranks as a pattern, even if it equals the name literally.
  // Without a match, at(-1) gives undefined.
  return matching.find((target) => !target.includes('*')) ?? matching.at(-1);
}

export function findMaterialConflicts(
  rules: MaterialRules | undefined,
  materialNames: readonly string[],
): MaterialConflict[] {
  const keys = Object.keys(asObject(rules));
  return materialNames.flatMap((material) => {
    const targets = keys.filter((target) => matchesMaterial(target, material));
    const winner = winningTarget(targets, material);
    // One fitting rule is no conflict. With two or more there is always a winner, so the second
    // check only satisfies the type.
    return targets.length > 1 && winner !== undefined ? [{ material, targets, winner }] : [];
  });
}
