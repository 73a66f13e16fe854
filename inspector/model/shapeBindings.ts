/*
 * Reads, describes and writes the expressions bound to a model's shapes. A shape with no binding
 * may still be driven through its name, so the summary tells that case apart from one that nothing
 * moves.
 */
import { asObject } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../../document/filterManifest';
import { getAtPointer, joinPointer, merge, mergeAtPointer } from '../../document/manifest/pointer';
import { matchArkitBlendshape } from '../../scene/models/morphNames';
import {
  type MorphBinding,
  type MorphBindings,
  morphBindingSource,
  morphBindingWeight,
} from '../../scene/rig/morphBindings';

/**
 * Shape names come from the model's file, so the own-key check keeps a shape called `constructor`
 * from finding an inherited member.
 */
export const boundTo = (bindings: MorphBindings, shape: string): readonly MorphBinding[] =>
  (Object.hasOwn(bindings, shape) && bindings[shape]) || [];

/** The expression that drives an unbound shape by its mere name; the resting face drives nothing. */
export function expressionByName(shape: string): string | undefined {
  const match = matchArkitBlendshape(shape);
  return match === '_neutral' ? undefined : match;
}

export function shapeBindingSummary(shape: string, bound: readonly MorphBinding[]): string {
  if (bound.length === 0) return expressionByName(shape) ? 'matched by name' : 'nothing drives it';
  return bound
    .map((binding) => {
      const weight = morphBindingWeight(binding);
      // A plain source counts as weight 1, so only other weights are written out, as in "cheekPuff
      // ×2".
      return weight === 1
        ? morphBindingSource(binding)
        : `${morphBindingSource(binding)} ×${weight}`;
    })
    .join(' · ');
}

/** Gives each named shape its new bindings; the others keep theirs, whatever they hold. */
export function bindShapes(
  manifest: FilterManifest,
  model: ManifestPointer,
  changes: MorphBindings,
): FilterManifest {
  const stored = asObject(getAtPointer(manifest, joinPointer(model, 'blendshapes')));
  // An empty list becomes undefined, which the merge takes as a removal: `Jaw: []` deletes `Jaw`
  // and leaves shapes that aren't named here.
  const patch = Object.entries(changes).map(([shape, bound]) => [
    shape,
    bound.length > 0 ? bound : undefined,
  ]);
  const blendshapes = merge(stored, Object.fromEntries(patch));
  // When no shape is left, the whole `blendshapes` key is removed from the model.
  return mergeAtPointer(manifest, model, {
    blendshapes: Object.keys(blendshapes).length > 0 ? blendshapes : undefined,
  });
}
