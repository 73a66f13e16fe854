/*
 * Gives parameters that are not yet on screen a text layer each, gathered in one text group. The
 * work is planned on the current manifest, waits for a font, and is then planned again, because
 * the project may have changed or closed meanwhile. All new layers and their group go into the
 * manifest in a single edit.
 */
import { freeName } from '../../base/freeName';
import { asList, asObject, stringOr } from '../../base/json';
import type { FilterLayer, FilterManifest, TextLayer } from '../../document/filterManifest';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { parseParamBinding } from '../../document/manifest/textLayers';
import { currentOpening } from '../../document/session/openProject';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { fontForNewText } from '../assets/fonts';

/** Adds a text layer for each parameter that none shows yet; gives how many. */
export async function addHudTextLayers(slots: readonly string[]): Promise<number> {
  const opening = currentOpening();
  // Compares the opening itself, so closing the project or opening another one ends the work.
  const isWanted = () => opening !== null && currentOpening() === opening;
  // With nothing to add, no font is fetched.
  if (!isWanted() || unread(currentManifest(), slots).length === 0) return 0;
  const fontAsset = await fontForNewText();
  if (!isWanted() || !fontAsset) return 0;
  // Read anew after the wait; the earlier manifest could lack edits made since, and writing it
  // back would undo them.
  const manifest = currentManifest();
  const missing = unread(manifest, slots);
  if (missing.length === 0) return 0;
  editManifest(() => withHudTexts(manifest, missing, fontAsset));
  return missing.length;
}

/**
 * Call this only while a project is open, as `isWanted` establishes above.
 */
const currentManifest = (): FilterManifest => useProjectStore.getState().project!.manifest;

/** The parameters of these that no text layer shows. */
export function unread(manifest: FilterManifest, slots: readonly string[]): string[] {
  const shown = new Set(
    asList(manifest.layers).map((layer) => parseParamBinding(stringOr(asObject(layer).text))),
  );
  // The set drops repeated slots, so one parameter never gets two layers.
  return [...new Set(slots)].filter((slot) => !shown.has(slot));
}

function withHudTexts(
  manifest: FilterManifest,
  slots: readonly string[],
  fontAsset: string,
): FilterManifest {
  const layers = asList(manifest.layers) as readonly FilterLayer[];
  const ids = new Set(layers.map((layer) => asObject(layer).id));
  const { group, groups } = textGroup(manifest);
  // Each text sits 0.1 below the one before in value: 0.88, 0.78 and so on to 0.18 for the eighth;
  // from the ninth on the position stays at 0.1.
  const added = slots.map((slot, index): TextLayer => {
    let id = slot;
    // A free slot name is used as it is. If `score` is taken among three ids, `score_3` is tried,
    // then `score_4`. Each new id joins the set, so the added layers cannot clash with each other
    // either.
    for (let number = ids.size; ids.has(id); number += 1) id = `${slot}_${number}`;
    ids.add(id);
    return {
      id,
      type: 'text',
      fontAsset,
      text: `$PARAM(${slot})`,
      fontSize: 48,
      position: [0.5, Math.max(0.88 - 0.1 * index, 0.1)],
      color: [1, 1, 1],
      studioParent: group,
    };
  });
  // `groups` holds the existing groups as well as a new one, so none gets lost.
  const grouped = mergeAtPointer(manifest, '/metadata', { studioGroups: groups });
  return { ...grouped, layers: [...layers, ...added] };
}

/** The first group of texts, or a new one. */
function textGroup({ metadata }: FilterManifest) {
  const groups = asObject(metadata?.studioGroups);
  const existing = Object.keys(groups).find((key) => asObject(groups[key]).kind === 'text');
  if (existing !== undefined) return { group: existing, groups };
  const group = freeName('text', (key) => Object.hasOwn(groups, key));
  return { group, groups: { ...groups, [group]: { kind: 'text', name: 'Text' } } };
}
