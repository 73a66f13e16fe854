import { isObject } from '../../base/json';
import type { FaceMaskBlock, FilterManifest } from '../filterManifest';
import { mergeAtPointer } from './pointer';

/** A new block starts switched off. */
export function patchFaceMask(
  manifest: FilterManifest,
  patch: Partial<FaceMaskBlock>,
): FilterManifest {
  const isNew = !isObject(manifest.metadata?.faceMask);
  const started = isNew ? { enabled: false, ...patch } : patch;
  return mergeAtPointer(manifest, '/metadata/faceMask', started);
}
