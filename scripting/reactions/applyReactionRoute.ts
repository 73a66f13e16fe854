/*
 * Carries out a chosen way of adding a reaction to a target. The writer for the route works out a
 * new manifest without storing it, and only then is the edit made, announced in a toast and
 * followed by opening the new trigger's settings. The steps must keep that order, because
 * openReactionOwner reads the project from the store again and finds the row by the new path.
 */
import { asList, asObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isSequenceKey } from '../../document/manifest/assetKeys';
import { floatForTrigger } from '../../document/manifest/chainPasses';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import {
  type AddedReaction,
  addMaterialDissolveTrigger,
  addMediaLayerReaction,
  addPassTrigger,
} from './addReaction';
import { openReactionOwner } from './openReactionOwner';
import type { ReactionRoute, ReactionRouteId, ReactionTarget } from './reactionRoutes';

type Outcome = AddedReaction & { readonly next: string };

/** Adds the reaction and opens the place where its trigger is chosen. False leaves the choice open. */
export function applyReactionRoute(route: ReactionRoute, target: ReactionTarget): boolean {
  const { project } = useProjectStore.getState();
  // No project, a route without a writer and a writer that returns null all end here as false,
  // before anything has changed.
  const outcome = project && writers[route.id]?.(project.manifest, target);
  if (!outcome) return false;
  // The updater returns a finished manifest built from the project read above. Waiting in between
  // would overwrite edits made in the meantime.
  editManifest(() => outcome.manifest);
  const { layerRowId, ref, label } = target;
  toast.success(`Added a reaction on ${label}`, outcome.next);
  const owner = {
    route: route.id === 'shader' ? 'pass' : 'layer',
    path: outcome.pointer,
    layerRowId,
    ref,
    label,
  } as const;
  openReactionOwner(owner, label);
  return true;
}

/** Null where the target can't take the reaction. */
type Writer = (manifest: FilterManifest, target: ReactionTarget) => Outcome | null;

const writers: Partial<Record<ReactionRouteId, Writer>> = {
  // Rule and binding are left to their defaults, which cover all materials of the model with a
  // long blink.
  material: (manifest, { ref }) => ({
    ...addMaterialDissolveTrigger(manifest, { assetKey: ref }),
    next: 'Long blink is the starting trigger. Choose another trigger in Materials.',
  }),

  shader: (manifest, { index }) => {
    const pass = asObject(asList(asObject(manifest.chain).passes)[index]);
    const uniform = floatForTrigger(pass);
    // Without a float to drive, the pass can't take a trigger, so the choice stays open.
    if (uniform === undefined) return null;
    return {
      ...addPassTrigger(manifest, { passIndex: index, uniform }),
      next: `Long blink is the starting trigger for ${uniform}. Choose another in the shader pass settings.`,
    };
  },

  media: (manifest, { index }) => {
    const { source } = asObject(asList(manifest.layers)[index]);
    // A sequence gets a play and pause reaction, anything else a visibility toggle. The toast text
    // must follow the same flag.
    const animated = isSequenceKey(manifest, source);
    const added = addMediaLayerReaction(manifest, { layerIndex: index, animated });
    const effect = animated ? 'starts and stops playback' : 'shows and hides it';
    const next = `Long blink ${effect}. Choose another trigger in the layer settings.`;
    return added && { ...added, next };
  },
};
