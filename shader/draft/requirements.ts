/*
 * Compares what a starter requires with what a draft has switched on, and words the difference as
 * one message for the author.
 */
import { resourceRequirementWords } from './resources';
import type { ShaderDraft, ShaderResource } from './shaderDraft';

/** What a starter needs and the draft lacks. */
export function missingRequirements(
  requires: readonly ShaderResource[],
  { resources, inputs }: Pick<ShaderDraft, 'resources' | 'inputs'>,
): ShaderResource[] {
  // Images count by the input list, not by a flag; for the rest, an absent flag is the same as
  // false.
  return requires.filter((key) => (key === 'img' ? inputs.length === 0 : !resources[key]));
}

export function missingRequirementMessage(missing: readonly ShaderResource[]): string {
  if (missing.length === 0) return '';
  const others = missing.filter((key) => key !== 'img');
  const words = others.map(resourceRequirementWords).join(' and ');
  if (others.length === missing.length) {
    return `This starter needs ${words}. Turn it back on, or pick a different starter.`;
  }
  // With img alone missing, words is empty and so is this, which leaves a sentence without the
  // middle part.
  const turnOn = words && `, and turn ${words} back on`;
  return `Choose an image or sequence/video input${turnOn} before creating this shader.`;
}
