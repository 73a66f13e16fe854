import { asList, asObject } from '../../base/json';
import type { FilterLayer, FilterManifest, TextLayer } from '../../document/filterManifest';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { textLayersInGroup } from '../../document/manifest/textLayers';

/** Adds a text on its own, or the next one of a group. */
export function addText(manifest: FilterManifest, fontAsset: string, group?: string) {
  const layers = asList(manifest.layers) as readonly FilterLayer[];
  const ids = new Set(layers.map((layer) => asObject(layer).id));
  const count = layers.filter((layer) => asObject(layer).type === 'text').length;
  let id = count === 0 ? 'text' : `text_${count + 1}`;
  for (let number = count + 2; ids.has(id); number += 1) id = `text_${number}`;
  const above = group === undefined ? 0 : textLayersInGroup(manifest, group).length;
  const layer: TextLayer = {
    id,
    type: 'text',
    fontAsset,
    text: 'Your words here',
    fontSize: 48,
    position: [0.5, Math.max(0.88 - 0.08 * above, 0.08)],
    color: [1, 1, 1],
    ...(group !== undefined && { studioParent: group }),
  };
  return { id, manifest: { ...manifest, layers: [...layers, layer] } };
}

export function addTextGroup(manifest: FilterManifest) {
  const groups = asObject(manifest.metadata?.studioGroups);
  let number = Object.keys(groups).length + 1;
  const keyOf = () => (number === 1 ? 'hud' : `hud_${number}`);
  while (Object.hasOwn(groups, keyOf())) number += 1;
  const key = keyOf();
  const group = { kind: 'text', name: number === 1 ? 'Text' : `Text ${number}` };
  const studioGroups = { ...groups, [key]: group };
  return { key, manifest: mergeAtPointer(manifest, '/metadata', { studioGroups }) };
}

/** The group that a selected row stands for; rows of one name are told apart by a number. */
export function selectedTextGroup(
  { metadata }: FilterManifest,
  rowId: string | undefined,
): string | undefined {
  if (!rowId?.startsWith('group:')) return undefined;
  const name = rowId.slice('group:'.length);
  const groups = asObject(metadata?.studioGroups);
  return [name, name.replace(/#\d+$/, '')].find((key) => Object.hasOwn(groups, key));
}
