/*
 * Moves, turns or scales a model and changes the face point it is pinned to. The arguments are
 * checked first, then the transform is placed, and the pin is changed last through a manifest edit
 * of its own. Parts that the call leaves out are filled from the model's current transform. The
 * project is read from the store again after the edits, because the record taken at the start
 * doesn't show them.
 */
import { asObject, type JsonObject } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { anchorPresetId, isAnchorPresetId } from '../../../document/manifest/faceAnchorPresets';
import { findModelEntry } from '../../../document/manifest/modelEntries';
import type { ProjectAsset } from '../../../document/projectRecord';
import { editManifest } from '../../../document/store/editManifest';
import { withGlueDefaults } from '../../../scene/geometry/faceAnchor';
import { assetNameOf } from '../assetNames';
import { modelTransformOf } from '../modelTransform';
import { noProject, openProject } from '../openFilter';
import { idIn, vec3In } from '../toolArguments';
import { place } from './addModel';
import { findModel, noModel, setFaceAnchor } from './findModel';

/** The word by which the model asks for no pin at all. */
const unpinned = 'nose';

export function setModelTransform(args: JsonObject): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const id = idIn(args.modelId);
  const model = findModel(project, id);
  if (!model) return noModel(project, id);

  const { attachTo, glueToSkin } = args;
  // Null counts as not given, like undefined. Any other value must be the unpinning word or a
  // known preset.
  if (attachTo != null && attachTo !== unpinned && !isAnchorPresetId(attachTo)) {
    return {
      error: `"${attachTo}" is not a face point. Use "nose" or one of the attachTo presets (philtrum, chin, noseBridge, …).`,
    };
  }
  const parts = {
    position: vec3In(args.position),
    rotation: vec3In(args.rotation),
    scale: vec3In(args.scale),
  };
  // A vector is an object and so truthy, which means that [0, 0, 0] counts as a move too.
  const isMoved = Boolean(parts.position ?? parts.rotation ?? parts.scale);
  if (!isMoved && attachTo == null) {
    return {
      error: 'Pass at least one of position, rotation, scale as [x,y,z], or attachTo.',
    };
  }

  const current = modelTransformOf(project.manifest, model);
  const transform = {
    position: parts.position ?? current.position,
    rotation: parts.rotation ?? current.rotation,
    scale: parts.scale ?? current.scale,
  };
  // A call that only changes the pin skips this step, so the transform isn't written again without
  // need.
  if (isMoved) place(model, transform);
  // orientFollowSurface doesn't start a pin change by itself. It is read only when attachTo or a
  // boolean glueToSkin has led to changePin.
  const refusal =
    attachTo != null || typeof glueToSkin === 'boolean' ? changePin(model, id, args) : undefined;
  if (refusal) return { error: refusal };
  const { manifest } = openProject()!;
  return {
    ok: true,
    modelId: assetNameOf(manifest, model),
    transform,
    attachedTo: anchorPresetId(faceAnchorOf(model)) ?? null,
  };
}

/**
 * Reads the store at each call, so the same function gives the pin before a change in changePin
 * and after it in the answer.
 */
const faceAnchorOf = (model: ProjectAsset) =>
  findModelEntry(openProject()!.manifest, model)?.entry.faceAnchor;

/** Gives the reason when the pin can't be changed. */
function changePin(
  model: ProjectAsset,
  id: string,
  { attachTo, glueToSkin, orientFollowSurface }: JsonObject,
): string | undefined {
  const present = faceAnchorOf(model);
  // Without a new preset the model keeps the point it has, which lets glueToSkin be changed
  // without naming the point again.
  const point = isAnchorPresetId(attachTo) ? attachTo : anchorPresetId(present);
  if (!point && attachTo !== unpinned) {
    return 'glueToSkin needs the model pinned to a face point first (attachTo).';
  }
  // Later members win: the present settings come first, then the point, and then only those
  // options that the call really gave. An orientation set earlier survives a call that doesn't
  // mention it.
  const pinned = {
    // An anchor to the whole head is a plain text, which has no settings to keep.
    ...asObject(present),
    preset: point,
    ...(orientFollowSurface === true && { orientation: 'positionAndDirection' }),
    ...(typeof glueToSkin === 'boolean' && { glue: glueToSkin }),
  };
  // The glue defaults are filled in only when glue is being switched on, not when it is switched
  // off or left alone.
  const anchor = glueToSkin === true ? withGlueDefaults(pinned) : pinned;
  const edited = setFaceAnchor(
    openProject()!.manifest,
    model,
    attachTo === unpinned ? undefined : anchor,
  );
  if (!edited) return `Model "${id}" has no manifest entry to pin; re-add it.`;
  // The edited manifest replaces the stored one whole. That loses nothing, because it was built
  // from the current manifest just above with no wait in between.
  editManifest(() => edited);
  return undefined;
}
