/*
 * Finds a project's model by asset id or manifest key, words the error for an id that fits none,
 * and works out a manifest with the model's face anchor set or removed. Nothing here writes to the
 * store, so a caller of setFaceAnchor has to save the manifest it gets back.
 */
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { FilterManifest } from '../../../document/filterManifest';
import { findModelEntry } from '../../../document/manifest/modelEntries';
import { deleteAtPointer, joinPointer, setAtPointer } from '../../../document/manifest/pointer';
import type { ProjectAsset, ProjectRecord } from '../../../document/projectRecord';
import { assetNameOf } from '../assetNames';

/** The model that an id of the tools means. */
export const findModel = ({ assets }: ProjectRecord, id: string): ProjectAsset | undefined =>
  assets.find((asset) => asset.type === 'model' && (asset.id === id || asset.manifestKey === id));

export function noModel({ manifest, assets }: ProjectRecord, id: string): AiToolResult {
  const names = assets
    .filter(({ type }) => type === 'model')
    .map((model) => assetNameOf(manifest, model));
  return { error: `No model "${id}". Models: ${names.join(', ') || '(none — call add_model)'}.` };
}

/** Pins the model, or lets it go. Nothing comes back for a model without an entry. */
export function setFaceAnchor(
  manifest: FilterManifest,
  model: ProjectAsset,
  anchor: object | undefined,
): FilterManifest | undefined {
  // A missing entry gives undefined even when the anchor is to be removed, so callers can tell
  // "nothing to edit" from an edit.
  const found = findModelEntry(manifest, model);
  if (!found) return undefined;
  const pointer = joinPointer('/assets', found.key, 'faceAnchor');
  return anchor ? setAtPointer(manifest, pointer, anchor) : deleteAtPointer(manifest, pointer);
}
