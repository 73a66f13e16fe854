/*
 * Gathers the reactions found by the five collectors into one list and makes the ids in it unique.
 * The collectors run independently, each reading the same manifest, and their order is the order
 * of the list.
 */
import { freeName } from '../../base/freeName';
import type { FilterManifest } from '../../document/filterManifest';
import { collectAnimationReactions } from './animationReactions';
import { collectMaterialReactions } from './materialReactions';
import type { ReactionContext, ReactionEntry } from './reactionEntry';
import { collectScriptReactions } from './scriptReactions';
import { collectShaderReactions } from './shaderReactions';
import { collectTrackingReactions } from './trackingReactions';

/** Everything in a filter that reacts, and why something of it never will. */
export function collectReactions(
  manifest: FilterManifest,
  context: ReactionContext,
): ReactionEntry[] {
  return withOwnIds([
    ...collectMaterialReactions(manifest, context),
    ...collectShaderReactions(manifest),
    ...collectAnimationReactions(manifest, context),
    ...collectScriptReactions(manifest, context),
    ...collectTrackingReactions(manifest, context),
  ]);
}

/** Passes may share an id, and scripts a path. */
function withOwnIds(entries: readonly ReactionEntry[]): ReactionEntry[] {
  // Filled in list order, so the first entry with an id keeps it and later ones get a free name.
  // Moving an entry can therefore change which one is renamed.
  const taken = new Set<string>();
  return entries.map((entry) => {
    const id = freeName(entry.id, (name) => taken.has(name));
    taken.add(id);
    return { ...entry, id };
  });
}
