import { asList, isObject } from '../../base/json';
import type { FilterManifest, ManifestPointer, TextLayer } from '../filterManifest';
import { assetKeysOfType } from './assetKeys';
import { deleteAtPointer, getAtPointer, joinPointer, mergeAtPointer } from './pointer';

const groupsPointer = '/metadata/studioGroups';

/** The manifest with one more text in the group, or null while the filter has no font. */
export function addTextLayer(manifest: FilterManifest, group: string): FilterManifest | null {
  const layers = asList(manifest.layers) as NonNullable<FilterManifest['layers']>;
  const texts = textLayers(manifest);
  const fontAsset =
    texts.find(({ layer }) => typeof layer.fontAsset === 'string' && layer.fontAsset !== '')?.layer
      .fontAsset ?? assetKeysOfType(manifest, 'font')[0];
  if (fontAsset === undefined) return null;

  const ids = new Set(layers.map((layer) => layer?.id));
  let number = texts.length + 1;
  while (ids.has(`text_${number}`)) number += 1;

  const rank = textLayersInGroup(manifest, group).length;
  const added: TextLayer = {
    id: `text_${number}`,
    type: 'text',
    fontAsset,
    text: 'Your words here',
    fontSize: 48,
    position: [0.5, Math.min(0.12 + 0.08 * rank, 0.92)],
    color: [1, 1, 1],
    studioParent: group,
  };
  return { ...manifest, layers: [...layers, added] };
}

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
  return asList(manifest.layers).flatMap((layer, index) =>
    isObject(layer) && layer.type === 'text' ? [{ layer: layer as TextLayer, index }] : [],
  );
}
