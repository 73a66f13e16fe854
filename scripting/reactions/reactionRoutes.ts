/*
 * Works out the six kinds of reaction an author can add, with the things each could be put on and
 * the reason a kind can't be chosen now. The manifest's passes and media layers are turned into
 * targets here, while the caller makes the model targets with modelTargets and hands them in. An
 * empty target list, or one where nothing is ready, becomes the route's blocked text. Nothing is
 * stored or changed: the result follows from the arguments alone, so it can be computed again
 * after an edit.
 */
import { asList, asObject, stringOr } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { isSequenceKey } from '../../document/manifest/assetKeys';
import { floatNames } from '../../document/manifest/chainPasses';
import type { ProjectAsset } from '../../document/projectRecord';
import { authorTitle } from '../../document/stack/authorTitle';
import { noNamedTriggersReason, takesNamedTriggers } from '../triggers/namedTriggers';
import { modelEntries, modelLabel, passLabel } from './reactionLabels';

/**
 * The ids also key the colour table in AddReactionSheet, so a new id needs a colour there as well
 * as an entry in reactionRoutes.
 */
export type ReactionRouteId = 'material' | 'shader' | 'media' | 'animation' | 'script' | 'timeline';

/** One kind of reaction that an author can add. */
export interface ReactionRoute {
  readonly id: ReactionRouteId;
  readonly title: string;
  readonly body: string;
  readonly tag: string;
  /**
   * Blocked targets stay in this list so that their notes can be shown. It is empty for animation,
   * script and timeline, which are not put on a target from here.
   */
  readonly targets: readonly ReactionTarget[];
  /** Why it can't be chosen now. */
  readonly blocked?: string;
}

/** One thing that the reaction can be put on. */
export interface ReactionTarget {
  /**
   * The ref behind a prefix for its kind: "asset:", "pass:" or "layer:".
   */
  readonly layerRowId: string;
  /** The asset key, layer id or pass id. */
  readonly ref: string;
  /** Its place in the manifest's list: ids may be missing or shared. */
  readonly index: number;
  readonly label: string;
  /**
   * Tells what the target can do, or what it lacks when it is blocked. Model targets have none.
   */
  readonly note?: string;
  /** It can't take the reaction; the note says why. */
  readonly isBlocked?: boolean;
}

/**
 * With a null manifest the routes are still returned, so the list keeps its length and order. The
 * script route then stays open, and the others carry a reason.
 */
export function reactionRoutes(
  manifest: FilterManifest | null,
  models: readonly ReactionTarget[],
): ReactionRoute[] {
  // The targets are gathered before the routes because blockedWithout needs the whole list. For
  // media, a spread placed after it replaces its reason when the manifest takes no named triggers,
  // so that reason wins over a missing layer or picture.
  const passes = manifest ? passTargets(manifest) : [];
  const media = manifest ? mediaTargets(manifest) : [];
  return [
    {
      id: 'material',
      title: 'Reveal a material with a trigger',
      body: 'Adds a dissolve reveal to the object. It starts on Long blink; choose the trigger and reveal style in Materials.',
      tag: 'Material',
      ...blockedWithout(
        models,
        'This project has no 3D object. A reveal is set on a model’s own material, so there is nothing to set it on yet.',
      ),
    },
    {
      id: 'shader',
      title: 'Drive a shader value with a trigger',
      body: 'Adds a trigger to one declared value. It starts on Long blink; choose the trigger in the shader pass settings.',
      tag: 'Shader',
      ...blockedWithout(
        passes,
        'This project has no shader pass. A trigger is set on the pass, against a float value the pass declares.',
        'No shader pass declares a float value that a trigger could drive. Add one in the shader editor first.',
      ),
    },
    {
      id: 'media',
      title: 'Show, fade or play a media layer with a trigger',
      body: 'Adds a reaction to the layer — appear on a wink, fade with an open mouth, or start and stop an animated clip. Choose the trigger in the layer settings.',
      tag: 'Media',
      ...blockedWithout(
        media,
        'This project has no media layer. Add an image or video overlay first, and its reactions are set on the layer itself.',
        'No media layer has a picture or clip yet. Choose one in the layer’s settings first.',
      ),
      ...(manifest && !takesNamedTriggers(manifest) && { blocked: noNamedTriggersReason }),
    },
    {
      id: 'animation',
      title: 'Play an animation clip when the filter starts',
      body: 'Set on the object’s animation — autoplay, loop, hold the last pose.',
      tag: 'Animation',
      targets: [],
      blocked:
        models.length === 0
          ? 'This project has no 3D object. An animation is set on a model’s own animation block.'
          : 'Not added from here: select the object, and switch on Autoplay in its Motion tab.',
    },
    {
      id: 'script',
      title: 'Handle an event in a script',
      body: 'Pick a ready-made one and Studio writes the Lua — or start from an empty handler. This is also where you play a sound on a tap or gesture (kelvra.audio.play). Needs a game package: Lua in anything else ships and never runs.',
      tag: 'Templates',
      targets: [],
    },
    {
      id: 'timeline',
      title: 'Start a timeline',
      body: '',
      tag: 'Planned',
      targets: [],
      blocked: 'Waiting on the next SDK release. Nothing in the engine can start a timeline yet.',
    },
  ];
}

/** The route's targets, and why it can't be chosen when there are none or none can take it. */
function blockedWithout(
  targets: readonly ReactionTarget[],
  none: string,
  noneReady?: string,
): Pick<ReactionRoute, 'targets' | 'blocked'> {
  // The empty list has to be caught first: every() is true for an empty array, so the next test
  // would give the "none ready" reason where there is nothing at all.
  if (targets.length === 0) return { targets, blocked: none };
  // One ready target is enough to open the route. With two passes declaring 0 and 2 floats the
  // route is open and only the first pass is blocked; with 0 and 0 the route itself is blocked.
  // Models are never marked as blocked, which is why the material route passes no third text.
  return targets.every(({ isBlocked }) => isBlocked)
    ? { targets, blocked: noneReady }
    : { targets };
}

export function modelTargets(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): ReactionTarget[] {
  // The index counts model entries only, not all the assets of the manifest.
  return modelEntries(manifest).map(([key], index) => ({
    layerRowId: `asset:${key}`,
    ref: key,
    index,
    label: modelLabel(manifest, key, assets),
  }));
}

function passTargets(manifest: FilterManifest): ReactionTarget[] {
  // Passes without a float value are kept and blocked rather than dropped, so index stays the
  // pass's position in chain.passes.
  return asList(asObject(manifest.chain).passes).map((value, index) => {
    const pass = asObject(value);
    const floats = floatNames(pass.uniforms).length;
    const ref = stringOr(pass.id);
    return {
      layerRowId: `pass:${ref}`,
      ref,
      index,
      label: passLabel(manifest, pass, index),
      note:
        floats === 0
          ? 'declares no float value yet — a trigger needs one to drive'
          : `${pluralize(floats, 'value')} a trigger can drive`,
      isBlocked: floats === 0,
    };
  });
}

function mediaTargets(manifest: FilterManifest): ReactionTarget[] {
  // The index is taken before other layer types are dropped, so it is a position in
  // manifest.layers. For a text layer followed by a media layer, the one target returned has index
  // 1, not 0.
  return asList(manifest.layers).flatMap((value, index) => {
    const { id, type, name, source } = asObject(value);
    if (type !== 'media') return [];
    const ref = stringOr(id);
    const layerRowId = `layer:${ref}`;
    // The author's own title comes first, then the layer's name, then its source, and last a fixed
    // label, so the row is never left without text.
    const given = authorTitle(manifest, layerRowId) || stringOr(name);
    const label = given || stringOr(source) || 'Media layer';
    const note = mediaNote(manifest, source);
    const isBlocked = stringOr(source) === '';
    return [{ layerRowId, ref, index, label, note, isBlocked }];
  });
}

function mediaNote(manifest: FilterManifest, source: unknown): string {
  // The same test on source decides isBlocked in mediaTargets. Change both together, or a blocked
  // layer loses its explanation.
  if (!stringOr(source)) return 'has no picture or clip yet — choose one before it can react';
  return isSequenceKey(manifest, source)
    ? 'can appear, fade, or start and stop playing'
    : 'can appear or fade';
}
