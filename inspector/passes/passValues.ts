/*
 * Decides which values of a pass can be edited by hand, and makes the manifest changes for those
 * values and for the pass's reactions. The edit functions take a manifest and return the next one,
 * looking the pass up by its pointer. Those that add or patch a reaction also switch on the face
 * tracking that it needs.
 */
import { asList, asObject, ownMember } from '../../base/json';
import type {
  ChainPass,
  FilterManifest,
  ManifestPointer,
  PassUniform,
} from '../../document/filterManifest';
import { floatForTrigger, mirrorInputXUniform } from '../../document/manifest/chainPasses';
import {
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../../document/manifest/pointer';
import { defaultTrigger, type FaceSignalTrigger } from '../../scripting/triggers/faceSignalTrigger';
import { isBlendshapeSignal } from '../../scripting/triggers/signals';
import { hasOverlayPlacement, placementUniforms } from './overlayPlacement';

/**
 * A uniform of another type, such as vec4, gets no control in the pass settings.
 */
const tweakableTypes = ['float', 'int', 'bool', 'vec2', 'vec3', 'color'];

const namedUniforms = (pass: Partial<ChainPass>) =>
  asList(pass.uniforms)
    .map(asObject)
    .filter(({ name }) => typeof name === 'string') as unknown as PassUniform[];

/**
 * What the author can set by hand. The platform itself sets the mirroring, and an overlay's place has
 * controls of its own.
 */
export function tweakableValuesOf(pass: Partial<ChainPass>): PassUniform[] {
  // The placement pairs are held back only when both are declared. A pass with just one of them
  // shows it as an ordinary pair.
  const others = hasOverlayPlacement(pass)
    ? [mirrorInputXUniform.name, ...placementUniforms]
    : [mirrorInputXUniform.name];
  return namedUniforms(pass).filter(
    ({ name, type }) => !others.includes(name) && tweakableTypes.includes(type),
  );
}

/** The author has something to set or to drive, other than the place of an overlay. */
export const hasPassSettings = (pass: Partial<ChainPass>) =>
  tweakableValuesOf(pass).length > 0 || asList(pass.triggers).length > 0;

export function setPassValue(
  manifest: FilterManifest,
  pass: ManifestPointer,
  name: string,
  value: unknown,
): FilterManifest {
  const uniforms = asList(ownMember(getAtPointer(manifest, pass), 'uniforms'));
  // The search runs over the unfiltered list, because its index goes into the pointer. The first
  // uniform of that name gets the value.
  const index = uniforms.findIndex((uniform) => ownMember(uniform, 'name') === name);
  return mergeAtPointer(manifest, joinPointer(pass, 'uniforms', index), { value, default: value });
}

const triggersAt = (manifest: FilterManifest, pass: ManifestPointer) =>
  asList(ownMember(getAtPointer(manifest, pass), 'triggers'));

/** Starts on a gesture whose signal the author still chooses. */
export function addPassReaction(manifest: FilterManifest, pass: ManifestPointer): FilterManifest {
  const uniform = floatForTrigger(asObject(getAtPointer(manifest, pass)));
  // With no float to drive, the manifest comes back unchanged.
  if (uniform === undefined) return manifest;
  // Drops the default signal, so the new reaction has none until the author picks one.
  const { signal: _, ...settings } = defaultTrigger();
  const added = { ...settings, binding: 'event', uniform };
  // The merge gets the whole list, which also works for a pass that has no triggers yet.
  const triggers = [...triggersAt(manifest, pass), added];
  return mergeAtPointer(mergeAtPointer(manifest, pass, { triggers }), '/metadata', {
    faceTrackingRequired: true,
  });
}

export function removePassReaction(
  manifest: FilterManifest,
  pass: ManifestPointer,
  index: number,
): FilterManifest {
  // Later reactions move up by one. Removing the last leaves an empty list, and the tracking flags
  // stay as they are.
  const triggers = triggersAt(manifest, pass).toSpliced(index, 1);
  return setAtPointer(manifest, joinPointer(pass, 'triggers'), triggers);
}

/** Also asks for the tracking that the trigger's signal comes from. */
export function patchPassReaction(
  manifest: FilterManifest,
  pass: ManifestPointer,
  index: number,
  patch: Partial<FaceSignalTrigger>,
): FilterManifest {
  const pointer = joinPointer(pass, 'triggers', index);
  const patched = mergeAtPointer(manifest, pointer, patch);
  // Read after the merge, so a patch that leaves the signal alone is still judged by the signal
  // already stored.
  const signal = ownMember(getAtPointer(patched, pointer), 'signal');
  // Spreading false adds nothing, so another kind of signal leaves the blendshape flag as it was
  // and doesn't clear it.
  return mergeAtPointer(patched, '/metadata', {
    faceTrackingRequired: true,
    ...(typeof signal === 'string' && isBlendshapeSignal(signal) && { blendshapesRequired: true }),
  });
}
