/*
 * Edits the words, parameter bindings and grouping of text layers. A binding lives in the text
 * itself, written through setLayerText and recovered by parseParamBinding. Membership of a group
 * is kept in each layer's studioParent and the group's own entry in the metadata, so removal has
 * to clear both.
 */
import { asList, isObject } from '../../base/json';
import type { FilterManifest, ManifestPointer, TextLayer } from '../filterManifest';
import { deleteAtPointer, getAtPointer, joinPointer, mergeAtPointer } from './pointer';

const groupsPointer = '/metadata/studioGroups';

export function setLayerText(
  manifest: FilterManifest,
  layer: ManifestPointer,
  text: string,
): FilterManifest {
  return mergeAtPointer(manifest, layer, { text });
}

/** Makes the text show a live value in place of fixed words. */
export function bindTextToParameter(
  manifest: FilterManifest,
  layer: ManifestPointer,
  name: string,
): FilterManifest {
  return setLayerText(manifest, layer, `$PARAM(${name})`);
}

export function parseParamBinding(text: string): string | undefined {
  // The name ends at the first closing bracket and what follows is ignored: "$PARAM(score) pts"
  // gives "score".
  return /^\$PARAM\(([^)]*)\)/.exec(text)?.[1];
}

export function textLayersInGroup(
  manifest: FilterManifest,
  group: string,
): { layer: TextLayer; index: number }[] {
  return textLayers(manifest).filter(({ layer }) => layer.studioParent === group);
}

/** Takes the group away and leaves its texts. */
export function removeTextGroup(manifest: FilterManifest, group: string): FilterManifest {
  // Deleting a member keeps the layers in their places, so the indexes gathered beforehand hold
  // throughout the reduce.
  const released = textLayersInGroup(manifest, group).reduce(
    (edited, { index }) => deleteAtPointer(edited, joinPointer('/layers', index, 'studioParent')),
    manifest,
  );
  const ungrouped = deleteAtPointer(released, joinPointer(groupsPointer, group));
  const groups = getAtPointer(ungrouped, groupsPointer);
  const isEmpty = isObject(groups) && Object.keys(groups).length === 0;
  return isEmpty ? deleteAtPointer(ungrouped, groupsPointer) : ungrouped;
}

function textLayers(manifest: FilterManifest): { layer: TextLayer; index: number }[] {
  // The index counts all layers, not just texts, because it goes into pointers.
  return asList(manifest.layers).flatMap((layer, index) =>
    isObject(layer) && layer.type === 'text' ? [{ layer: layer as TextLayer, index }] : [],
  );
}
