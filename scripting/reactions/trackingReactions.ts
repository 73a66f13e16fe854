/*
 * Reports the content that disappears by itself when the face or the hand is lost, as at most one
 * entry for each. Models and shown layer blocks are sorted into two lists of names, and each list
 * that isn't empty becomes an entry labelled with those names. The entries are marked as automatic
 * and healthy, since no author's trigger stands behind them.
 */
import { isObject, type JsonObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isHandAnchored } from '../../document/manifest/anchors';
import { isLayerShown, type LayerBlock, layerBlockList } from '../../document/manifest/layerBlocks';
import { healthy, type ReactionContext, type ReactionEntry } from './reactionEntry';
import { modelEntries, modelLabel } from './reactionLabels';

/** What the engine hides by itself while it has lost the face or the hand. */
export function collectTrackingReactions(
  manifest: FilterManifest,
  { assets }: ReactionContext,
): ReactionEntry[] {
  const models = modelEntries(manifest);
  const label = ([key]: [string, JsonObject]) => modelLabel(manifest, key, assets);
  // Each block states which part it hides without. Blocks that the manifest doesn't show are left
  // out, so they can't bring up an entry by themselves.
  const layersOn = (part: LayerBlock['hidesWithout']) =>
    layerBlockList
      .filter((block) => block.hidesWithout === part && isLayerShown(manifest, block))
      .map(({ title }) => title);
  // A hand-anchored model is ruled out before the head is considered, so no model is named in both
  // lists.
  const onFace = [
    ...models.filter(([, entry]) => !isHandAnchored(entry) && followsHead(entry)).map(label),
    ...layersOn('face'),
  ];
  const onHand = [
    ...models.filter(([, entry]) => isHandAnchored(entry)).map(label),
    ...layersOn('hand'),
  ];
  return [
    ...(onFace.length > 0 ? [trackingEntry('face', 'Face', onFace)] : []),
    ...(onHand.length > 0 ? [trackingEntry('hand', 'Hand', onHand)] : []),
  ];
}

/** A model in the game's world is the script's, unless the head holds it. */
function followsHead({ gameWorld, headAnchor }: JsonObject): boolean {
  // Outside the game world a model follows the head by default. Inside it, a headAnchor object is
  // needed, and one without an enabled member counts as on: only an explicit false turns it off.
  return !gameWorld || (isObject(headAnchor) && headAnchor.enabled !== false);
}

/**
 * The id is the stable key and part is the word shown, so "hand" and "Hand" give "tracking:hand"
 * and "Hand tracking is lost".
 */
function trackingEntry(id: string, part: string, names: readonly string[]): ReactionEntry {
  return {
    id: `tracking:${id}`,
    kind: 'tracking',
    trigger: `${part} tracking is lost`,
    effect: `${part}-tracked content hides`,
    owner: { route: 'builtIn', path: '', label: names.join(', ') },
    health: healthy,
    automatic: true,
    notes: [],
  };
}
