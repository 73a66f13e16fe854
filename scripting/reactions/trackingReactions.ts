import { asObject, isObject, type JsonObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isHandAnchored } from '../../document/manifest/anchors';
import { healthy, type ReactionContext, type ReactionEntry } from './reactionEntry';
import { modelEntries, modelLabel } from './reactionLabels';

/** What the engine hides by itself while it has lost the face or the hand. */
export function collectTrackingReactions(
  manifest: FilterManifest,
  { assets }: ReactionContext,
): ReactionEntry[] {
  const metadata = asObject(manifest.metadata);
  const models = modelEntries(manifest);
  const label = ([key]: [string, JsonObject]) => modelLabel(manifest, key, assets);
  const onFace = [
    ...models.filter(([, entry]) => !isHandAnchored(entry) && followsHead(entry)).map(label),
    ...(isOn(metadata.faceMask) ? ['Face mask'] : []),
    ...(isOn(metadata.liveFacePatches) ? ['Live face patches'] : []),
  ];
  const usesHandSurface =
    isObject(metadata.handSurface) ||
    [
      metadata.handUVRequired,
      metadata.handSurfaceRequired,
      metadata.handOcclusionRequired,
    ].includes(true);
  const onHand = [
    ...models.filter(([, entry]) => isHandAnchored(entry)).map(label),
    ...(usesHandSurface ? ['Hand surface'] : []),
  ];
  return [
    ...(onFace.length > 0 ? [trackingEntry('face', 'Face', onFace)] : []),
    ...(onHand.length > 0 ? [trackingEntry('hand', 'Hand', onHand)] : []),
  ];
}

/** A model in the game's world is the script's, unless the head holds it. */
function followsHead({ gameWorld, headAnchor }: JsonObject): boolean {
  return !gameWorld || isOn(headAnchor);
}

function isOn(block: unknown): boolean {
  return isObject(block) && block.enabled !== false;
}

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
