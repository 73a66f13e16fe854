import { asList, asObject } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import { withPasses } from '../document/manifest/chainPasses';
import { endCutouts } from '../document/manifest/cutouts';
import { passthroughPass } from '../document/manifest/defaultManifest';
import { isGame, withManifestType } from '../document/manifest/gameType';
import { layerBlocks } from '../document/manifest/layerBlocks';
import { getAtPointer, mergeAtPointer } from '../document/manifest/pointer';
import type { EditableContents } from '../document/projectRecord';
import { buildLayerStack } from '../document/stack/layerStack';
import {
  isTriggerReferenced,
  namedTriggersOf,
  removeUnusedTrigger,
} from '../scripting/triggers/namedTriggers';
import { deleteAll, type LayerRemovalPlan } from './planLayerRemoval';

/** The filter after the planned removal. */
export function withoutLayer(contents: EditableContents, plan: LayerRemovalPlan): EditableContents {
  const { manifest, assets, faceMaskDoc } = contents;
  const removed = deleteAll(manifest, plan.pointers);
  const lostMask = plan.pointers.includes(layerBlocks.faceMask.pointer);
  return endCutouts(contents, {
    manifest: tidy(manifest, removed),
    assets: assets.filter(({ id }) => !plan.assetIds.includes(id)),
    // What was painted on this mask doesn't belong on the next one.
    faceMaskDoc: lostMask ? undefined : faceMaskDoc,
  });
}

/** Puts right what no pointer can: an empty chain, a flag for tracking, names and triggers of rows that are gone. */
export function tidy(before: FilterManifest, after: FilterManifest): FilterManifest {
  let tidied = dropTriggers(before, keepNames(before, after));
  const hadPasses = asList(asObject(before.chain).passes).length > 0;
  if (hadPasses && asList(asObject(after.chain).passes).length === 0) {
    tidied = withPasses(tidied, [passthroughPass]);
  }
  // The type alone would still run the script.
  const lostGame = before.game !== undefined && after.game === undefined;
  if (lostGame && isGame(tidied)) tidied = withManifestType(tidied, 'effect');
  const lostHair = before.metadata?.hair !== undefined && after.metadata?.hair === undefined;
  return lostHair
    ? mergeAtPointer(tidied, '/metadata', { hairSegmentationRequired: false })
    : tidied;
}

/** Names are kept by row id, and a removal can change those: each name has to follow its layer. */
function keepNames(before: FilterManifest, after: FilterManifest): FilterManifest {
  const names = asObject(after.metadata?.studioLayerNames);
  if (Object.keys(names).length === 0) return after;
  const old = buildLayerStack(before);
  const idsByConstruct = new Map(
    old.map(({ id, source }) => [getAtPointer(before, source.path), id]),
  );
  const oldIds = new Set(old.map(({ id }) => id));
  const kept = Object.entries(names).filter(([id]) => !oldIds.has(id));
  for (const { id, source } of buildLayerStack(after)) {
    // What the removal changed, such as a text that lost its group, has kept its id.
    const oldId = idsByConstruct.get(getAtPointer(after, source.path)) ?? id;
    if (Object.hasOwn(names, oldId)) kept.push([id, names[oldId]]);
  }
  const studioLayerNames = kept.length > 0 ? Object.fromEntries(kept) : undefined;
  return mergeAtPointer(after, '/metadata', { studioLayerNames });
}

/** The triggers of a removed layer's reactions, unless something else reacts to them. */
function dropTriggers(before: FilterManifest, after: FilterManifest): FilterManifest {
  return Object.keys(namedTriggersOf(after))
    .filter((name) => isTriggerReferenced(before, name))
    .reduce(removeUnusedTrigger, after);
}
