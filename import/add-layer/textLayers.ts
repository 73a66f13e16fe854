import { asList, asObject } from '../../base/json';
import type { FilterLayer, FilterManifest, TextLayer, Vec2 } from '../../document/filterManifest';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { textPosition } from '../../document/stack/textPlace';

/** Adds a text on its own, or the next one of a group. */
export function addText(manifest: FilterManifest, fontAsset: string, group?: string) {
  const layers = asList(manifest.layers) as readonly FilterLayer[];
  const ids = new Set(layers.map((layer) => asObject(layer).id));
  const count = layers.filter((layer) => asObject(layer).type === 'text').length;
  let id = count === 0 ? 'text' : `text_${count + 1}`;
  for (let number = count + 2; ids.has(id); number += 1) id = `text_${number}`;
  const layer: TextLayer = {
    id,
    type: 'text',
    fontAsset,
    text: 'Your words here',
    fontSize: 48,
    position: freePlace(layers),
    color: [1, 1, 1],
    ...(group !== undefined && { studioParent: group }),
  };
  return { id, manifest: { ...manifest, layers: [...layers, layer] } };
}

/** The next line from the top that no other text covers; more than a frame full of texts goes aside. */
function freePlace(layers: readonly FilterLayer[]): Vec2 {
  const taken = layers
    .filter((layer) => asObject(layer).type === 'text')
    .map((layer) => textPosition(layer as TextLayer));
  const lines = 11;
  for (let place = 0; ; place += 1) {
    const x = 0.5 + 0.05 * Math.floor(place / lines);
    const y = 0.88 - 0.08 * (place % lines);
    const isTaken = taken.some(
      ([left, up]) => Math.abs(left - x) < 0.02 && Math.abs(up - y) < 0.04,
    );
    if (!isTaken) return [x, y];
  }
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
