import { asList, asObject, isObject, type JsonObject } from '../../base/json';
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

/** Changes the list of values that the mask's shader declares, which need a contract of their own. */
export function changeMaskValues(
  manifest: FilterManifest,
  change: (values: readonly JsonObject[]) => readonly JsonObject[],
): FilterManifest {
  const { values, inputs } = asObject(manifest.metadata?.faceMask);
  return patchFaceMask(manifest, {
    values: change(asList(values) as readonly JsonObject[]),
    contractVersion: asList(inputs).length > 0 ? 3 : 2,
  });
}
