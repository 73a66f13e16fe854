/*
 * Adds the 3D renderer requirement to a cloned manifest when an enabled face mask draws with its
 * own shader and neither that requirement nor face tracking is already set.
 */
import { stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { mergeAtPointer } from './pointer';

/** A copy for export, whose face-mask shader asks for the renderer it can't do without. */
export function prepareFaceMaskForExport(manifest: FilterManifest): FilterManifest {
  const copy = structuredClone(manifest);
  const { faceMask, requires3DRenderer, faceTrackingRequired } = copy.metadata ?? {};
  // Shader text or a file name is enough, but whitespace alone counts as neither.
  const drawsByShader =
    faceMask?.enabled === true &&
    faceMask.shaderMode === 'shader' &&
    [faceMask.fragmentShader, faceMask.fragmentShaderFile].some((text) => stringOr(text).trim());
  if (!drawsByShader) return copy;
  console.log('[Export] Using native FaceMask custom shader (SDK integration)');
  return requires3DRenderer === true || faceTrackingRequired === true
    ? copy
    : mergeAtPointer(copy, '/metadata', { requires3DRenderer: true });
}
