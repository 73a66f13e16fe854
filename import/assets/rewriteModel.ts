/*
 * Applies the chosen import options to a GLB one after another, each step working on the bytes the
 * last one left.
 */
import { recentreGlb } from '../../gltf/recentreGlb';
import { stripGlbAnimations, stripGlbMorphTargets } from '../../gltf/stripGlb';
import { bakeVrmExpressionNames } from '../../gltf/vrmExpressions';
import type { ModelImportOptions } from './modelImportRequests';

/** The model as its author wants it in the project. */
export function rewriteModel(
  data: Uint8Array,
  options: ModelImportOptions,
  onNamed?: (morphs: readonly string[]) => void,
): Uint8Array {
  let bytes = options.includeAnimation ? data : stripGlbAnimations(data);
  // Names are baked only while the morph targets stay; once those are stripped, the option to
  // convert names has no effect.
  if (!options.includeBlendshapes) bytes = stripGlbMorphTargets(bytes);
  else if (options.convertVrmNames) {
    const baked = bakeVrmExpressionNames(bytes);
    if (baked.bakedCount > 0) onNamed?.(baked.names);
    bytes = baked.data;
  }
  // If no step applies, the very array that was passed in comes back, not a copy.
  return options.recenterOrigin ? recentreGlb(bytes) : bytes;
}

/** Every model is kept as a GLB. */
export const modelAssetName = (fileName: string) => fileName.replace(/\.vrm$/i, '.glb');
