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
  return [
    ...collectMaterialReactions(manifest, context),
    ...collectShaderReactions(manifest),
    ...collectAnimationReactions(manifest, context),
    ...collectScriptReactions(manifest, context),
    ...collectTrackingReactions(manifest, context),
  ];
}
