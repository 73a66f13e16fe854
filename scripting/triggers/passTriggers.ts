import type { PassUniform } from '../../document/filterManifest';
import { floatForTrigger } from '../../document/manifest/chainPasses';
import { defaultTrigger, type FaceSignalTrigger } from './faceSignalTrigger';

/** The uniforms of a shader pass with the triggers that write them. */
export interface PassTriggers {
  readonly triggers: readonly FaceSignalTrigger[];
  readonly uniforms: readonly PassUniform[];
}

/** Triggers write nothing but floats. */
export function floatUniforms({ uniforms }: Pick<PassTriggers, 'uniforms'>): PassUniform[] {
  return uniforms.filter(({ type }) => type === 'float');
}

/** The same lists when the name is blank or taken, by a uniform of any type. */
export function declareFloat(lists: PassTriggers, name: string): PassTriggers {
  const wanted = name.trim();
  if (wanted === '' || isDeclared(lists, wanted)) return lists;
  const added: PassUniform = { name: wanted, type: 'float', value: 0, default: 0 };
  return { ...lists, uniforms: [...lists.uniforms, added] };
}

export function setFloat(lists: PassTriggers, float: PassUniform, number: number): PassTriggers {
  const changed = { ...float, value: number, default: number };
  return { ...lists, uniforms: lists.uniforms.map((one) => (one === float ? changed : one)) };
}

/** Its triggers stay, so that declaring the float again brings them back. */
export function removeFloat(lists: PassTriggers, float: PassUniform): PassTriggers {
  return { ...lists, uniforms: lists.uniforms.filter((one) => one !== float) };
}

/** Takes the float's triggers along. Gives a text when the name can't be taken. */
export function renameFloat(
  lists: PassTriggers,
  float: PassUniform,
  name: string,
): PassTriggers | string {
  if (name === '') return 'A uniform needs a name.';
  if (isDeclared(lists, name)) return `This pass already has a uniform called ${name}.`;
  const renamed = { ...float, name };
  return {
    uniforms: lists.uniforms.map((one) => (one === float ? renamed : one)),
    triggers: lists.triggers.map((trigger) =>
      // Triggers without a target don't belong to a float without a name.
      float.name && trigger.uniform === float.name ? { ...trigger, uniform: name } : trigger,
    ),
  };
}

/** Writes the first float that no other trigger writes. */
export function addPassTrigger(lists: PassTriggers): PassTriggers {
  const uniform = floatForTrigger(lists);
  if (uniform === undefined) return lists;
  return { ...lists, triggers: [...lists.triggers, { ...defaultTrigger(), uniform }] };
}

/** The targets that more than one trigger writes: only the last one of them has an effect. */
export function sharedTargets({ triggers }: Pick<PassTriggers, 'triggers'>): Set<string> {
  const seen = new Set<string>();
  const shared = new Set<string>();
  for (const { uniform } of triggers) {
    if (uniform && seen.has(uniform)) shared.add(uniform);
    if (uniform) seen.add(uniform);
  }
  return shared;
}

function isDeclared({ uniforms }: PassTriggers, name: string): boolean {
  return uniforms.some((uniform) => uniform.name === name);
}
