import type { MorphWeights } from '../../rig/morphDriver';

let ofThisFrame: Record<string, number> | undefined;

/** Every model on stage adds what it applied; panels get to see them all together. */
export function addMorphWeights(names: readonly string[], weights: readonly number[]): void {
  ofThisFrame ??= {};
  for (let index = 0; index < names.length; index++) ofThisFrame[names[index]!] = weights[index]!;
}

/** The weights of one frame; none when no model was driven in it. */
export function takeMorphWeights(): MorphWeights | undefined {
  const weights = ofThisFrame;
  ofThisFrame = undefined;
  return weights;
}
