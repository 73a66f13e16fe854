import { asList, asObject, ownMember } from '../../base/json';
import type {
  ChainPass,
  FilterManifest,
  ManifestPointer,
  PassUniform,
} from '../../document/filterManifest';
import { floatNames, mirrorInputXUniform } from '../../document/manifest/chainPasses';
import {
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from '../../document/manifest/pointer';
import { defaultTrigger, type FaceSignalTrigger } from '../../scripting/triggers/faceSignalTrigger';
import { isBlendshapeSignal } from '../../scripting/triggers/signals';

const tweakableTypes = ['float', 'int', 'bool', 'vec3', 'color'];

const namedUniforms = (pass: Partial<ChainPass>) =>
  asList(pass.uniforms)
    .map(asObject)
    .filter(({ name }) => typeof name === 'string') as unknown as PassUniform[];

/** What the author can set by hand; the platform itself sets the mirroring. */
export const tweakableValuesOf = (pass: Partial<ChainPass>): PassUniform[] =>
  namedUniforms(pass).filter(
    ({ name, type }) => name !== mirrorInputXUniform.name && tweakableTypes.includes(type),
  );

export function setPassValue(
  manifest: FilterManifest,
  pass: ManifestPointer,
  name: string,
  value: unknown,
): FilterManifest {
  const uniforms = asList(ownMember(getAtPointer(manifest, pass), 'uniforms'));
  const index = uniforms.findIndex((uniform) => ownMember(uniform, 'name') === name);
  return mergeAtPointer(manifest, joinPointer(pass, 'uniforms', index), { value, default: value });
}

const triggersAt = (manifest: FilterManifest, pass: ManifestPointer) =>
  asList(ownMember(getAtPointer(manifest, pass), 'triggers'));

/** Starts on a gesture whose signal the author still chooses. */
export function addPassReaction(manifest: FilterManifest, pass: ManifestPointer): FilterManifest {
  const [uniform] = floatNames(ownMember(getAtPointer(manifest, pass), 'uniforms'));
  if (uniform === undefined) return manifest;
  const { signal: _, ...settings } = defaultTrigger();
  const added = { ...settings, binding: 'event', uniform };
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
  const signal = ownMember(getAtPointer(patched, pointer), 'signal');
  return mergeAtPointer(patched, '/metadata', {
    faceTrackingRequired: true,
    ...(typeof signal === 'string' && isBlendshapeSignal(signal) && { blendshapesRequired: true }),
  });
}
