/*
 * Duplicates a model row of the layer stack and makes the copy independent of its original. The
 * steps build on each other: copyModel creates the asset entry, withOwnTrigger gives its clip a
 * separate trigger, and numberCopy sets a title that is free. Each step works on the store as the
 * previous one left it.
 */
import { finiteOr, isObject, ownMember, stringOr } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import { uniqueAssetKey } from '../document/manifest/assetKeys';
import {
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../document/manifest/pointer';
import { findAssetEntryKey, findProjectFile } from '../document/manifest/projectFiles';
import { currentLayerStack } from '../document/stack/currentLayerStack';
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { nameWithoutNumber } from '../document/store/duplicateAsset';
import { editManifest } from '../document/store/editManifest';
import { useProjectStore } from '../document/store/projectStore';
import { addNamedTrigger, namedTriggersOf } from '../scripting/triggers/namedTriggers';

export function isDuplicableModelRow({ kind, source }: LayerStackRow): boolean {
  return kind === 'model' && source.kind === 'asset' && source.ref !== undefined;
}

/** Gives the asset key of the copy, which lands beside its original. */
export function duplicateModelRow(row: LayerStackRow): string | undefined {
  // The copy must exist before the other two steps, which look it up by its key and by the row id
  // made from that key.
  const key = copyModel(row);
  if (key === undefined) return undefined;
  editManifest((manifest) => withOwnTrigger(manifest, key));
  numberCopy(row, `asset:${key}`);
  return key;
}

/** The copy of a model that the author named is named after it, too. */
function numberCopy({ title }: LayerStackRow, copyId: string): void {
  const { project, renameLayer } = useProjectStore.getState();
  if (!project) return;
  const rows = currentLayerStack(project.manifest, project.assets);
  // The copy's own title is left out, or it would block the number that it may already carry.
  const taken = new Set(rows.filter(({ id }) => id !== copyId).map((other) => other.title));
  const name = nameWithoutNumber(title);
  // The original counts as the first. With Crown (2) taken, the next copy is Crown (3).
  let number = 2;
  while (taken.has(`${name} (${number})`)) number += 1;
  const numbered = `${name} (${number})`;
  const copy = rows.find(({ id }) => id === copyId);
  if (copy && copy.title !== numbered) renameLayer(copyId, numbered);
}

/** Another gesture for the copy's clip is not meant for the original's. */
function withOwnTrigger(manifest: FilterManifest, key: string): FilterManifest {
  const clip = joinPointer('/assets', key, 'animation');
  const name = stringOr(ownMember(getAtPointer(manifest, clip), 'when'));
  const trigger = ownMember(namedTriggersOf(manifest), name);
  // Without a named trigger behind the clip nothing is added, and the manifest is returned
  // unchanged.
  const added = isObject(trigger) && addNamedTrigger(manifest, name, { ...trigger });
  return added ? mergeAtPointer(added.manifest, clip, { when: added.name }) : manifest;
}

function copyModel(row: LayerStackRow): string | undefined {
  const { project, duplicateAsset } = useProjectStore.getState();
  const key = row.source.ref;
  if (!project || key === undefined || !isDuplicableModelRow(row)) return undefined;
  const { manifest, assets } = project;
  const entry = ownMember(manifest.assets, key);
  if (!isObject(entry)) return undefined;
  const file = findProjectFile(manifest, assets, key);
  // The file may be that of another entry, which must not be copied in this one's place.
  if (file && findAssetEntryKey(manifest.assets, file) === key) {
    // Here the file is duplicated as well. The new key is read from a fresh state, because the
    // project fetched above predates the copy.
    const copyId = duplicateAsset(file.id);
    const copy = useProjectStore.getState().project?.assets.find(({ id }) => id === copyId);
    return copy?.manifestKey;
  }
  const copyKey = uniqueAssetKey(manifest.assets, key);
  // A missing position counts as the origin, and so does each coordinate that is not a finite
  // number.
  const [x = 0, y = 0, z = 0] = Array.isArray(entry.position)
    ? entry.position.map((value) => finiteOr(value, 0))
    : [];
  // The deep clone keeps nested settings from being shared. The shift along x sets the copy beside
  // the original: [1, 0, -3] becomes [3, 0, -3].
  const copy = { ...structuredClone(entry), position: [x + 2, y, z] };
  editManifest((current) => setAtPointer(current, joinPointer('/assets', copyKey), copy));
  return copyKey;
}
