/*
 * Applies an edit to the open project's mask values through editProject and answers with a
 * function that undoes it. Running that function gives back its own opposite, so undo and redo can
 * alternate without end.
 */
import { isSameJson } from '../../base/json';
import type { FaceMaskBlock } from '../../document/filterManifest';
import { patchFaceMask } from '../../document/manifest/faceMask';
import type { ManifestEdit } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import type { MaskRevert } from './maskHistory';
import { editProject } from './maskTexture';

/** Changes the values of the open filter's mask. Gives what takes it back; nothing when all stays. */
export function editMaskValues(change: ManifestEdit): MaskRevert | undefined {
  const before = openManifest();
  if (!before) return undefined;
  const manifest = change(before);
  if (isSameJson(manifest, before)) return undefined;
  editProject(({ assets }) => ({ manifest, assets }));
  return putBack(before.metadata?.faceMask);
}

function putBack({ values, contractVersion }: FaceMaskBlock = {}): MaskRevert {
  return () => {
    // Read before the edit below, as this is the state that the returned function brings back.
    // Just values and contractVersion go into the patch, not the block's other fields.
    const present = openManifest()?.metadata?.faceMask;
    editProject(({ manifest, assets }) => ({
      manifest: patchFaceMask(manifest, { values, contractVersion }),
      assets,
    }));
    return putBack(present);
  };
}

const openManifest = () => useProjectStore.getState().project?.manifest;
