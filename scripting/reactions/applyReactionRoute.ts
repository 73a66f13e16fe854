import { asList, asObject, stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isSequenceKey } from '../../document/manifest/assetKeys';
import { floatForTrigger } from '../../document/manifest/chainPasses';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { noNamedTriggersReason } from '../triggers/namedTriggers';
import {
  type AddedReaction,
  addMaterialDissolveTrigger,
  addMediaLayerReaction,
  addPassTrigger,
} from './addReaction';
import { openReactionOwner } from './openReactionOwner';
import type { ReactionRoute, ReactionTarget } from './reactionRoutes';

type Outcome =
  | (AddedReaction & { readonly next: string })
  | { readonly refusal: string; readonly reason: string };

/** Adds the reaction and opens the place where its trigger is chosen. False leaves the choice open. */
export function applyReactionRoute(route: ReactionRoute, target: ReactionTarget): boolean {
  const { project } = useProjectStore.getState();
  if (!project) return false;
  if (!isBuildable(route.id)) {
    toast.info(
      `${route.title} is not buildable yet`,
      'Studio can show these when a package already has them, but cannot create one.',
    );
    return true;
  }
  const outcome = writers[route.id](project.manifest, target);
  if ('refusal' in outcome) {
    toast.error(outcome.refusal, outcome.reason);
    return false;
  }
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

type Writer = (manifest: FilterManifest, target: ReactionTarget) => Outcome;

const writers = {
  material: (manifest, { ref }) => ({
    ...addMaterialDissolveTrigger(manifest, { assetKey: ref }),
    next: 'Long blink is the starting trigger. Choose another trigger in Materials.',
  }),

  shader: (manifest, { index, label }) => {
    const pass = asObject(asList(asObject(manifest.chain).passes)[index]);
    const uniform = floatForTrigger(pass);
    if (uniform === undefined) {
      return {
        refusal: `${label} has no value to drive`,
        reason:
          'A shader reaction moves a float the pass declares. Add one in the shader editor first.',
      };
    }
    return {
      ...addPassTrigger(manifest, { passIndex: index, uniform }),
      next: `Long blink is the starting trigger for ${uniform}. Choose another in the shader pass settings.`,
    };
  },

  media: (manifest, { index, ref, label }) => {
    const layer = asObject(asList(manifest.layers)[index]);
    const failed = `${label} could not take a reaction`;
    if (layer.type !== 'media' || stringOr(layer.id) !== ref) {
      return { refusal: failed, reason: 'The layer is no longer in the filter.' };
    }
    if (!stringOr(layer.source)) {
      return {
        refusal: `${label} has no picture or clip yet`,
        reason:
          'Choose its media in the layer settings first — a reaction drives what the layer shows.',
      };
    }
    const animated = isSequenceKey(manifest, layer.source);
    const added = addMediaLayerReaction(manifest, { layerIndex: index, animated });
    if (!added) return { refusal: failed, reason: noNamedTriggersReason };
    const effect = animated ? 'starts and stops playback' : 'shows and hides it';
    const next = `Long blink ${effect}. Choose another trigger in the layer settings.`;
    return { ...added, next };
  },
} satisfies Partial<Record<ReactionRoute['id'], Writer>>;

function isBuildable(id: ReactionRoute['id']): id is keyof typeof writers {
  return Object.hasOwn(writers, id);
}
