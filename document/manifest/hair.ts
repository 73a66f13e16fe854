/*
 * Turns hair settings into manifest changes: the metadata block, the segmentation flag and, in
 * shader mode alone, a pass in the chain. setHair works from a whole config, while changeHair
 * merges partial changes over the stored block and then goes through setHair. The pass is made by
 * regeneratedPass, so a finite order and the uniforms its shader still knows survive.
 */
import { asList, asObject, type JsonObject, stringOr } from '../../base/json';
import type { ChainPass, FilterManifest, PassInput, PassUniform } from '../filterManifest';
import { cameraInput, orderAfter, passesExcept, regeneratedPass, withPasses } from './chainPasses';
import { ensureChain, passthroughShaderText } from './defaultManifest';
import { merge, mergeAtPointer } from './pointer';

export const hairPassId = 'hair';

/** `metadata.hair`: how the tracked hair is coloured. */
export interface HairConfig extends JsonObject {
  readonly enabled?: boolean;
  /** "shader" for an author's shader; the engine performs every other mode itself. */
  readonly mode?: string;
  readonly fragmentShader?: string;
  readonly fragmentShaderFile?: string;
  readonly inputs?: readonly PassInput[];
  readonly uniforms?: readonly PassUniform[];
}

/** Keeps the block, the requirement flag and the hair pass in step. */
export function setHair(manifest: FilterManifest, config: HairConfig | null): FilterManifest {
  // A config that doesn't mention enabled counts as on; null and an explicit false both clear the
  // block.
  const isOn = config !== null && config.enabled !== false;
  const described = mergeAtPointer(manifest, '/metadata', {
    hair: isOn ? config : undefined,
    hairSegmentationRequired: isOn,
  });
  const others = passesExcept(manifest, hairPassId);
  if (isOn && config.mode === 'shader') {
    // The order is reckoned without the old hair pass, so repeated edits don't push the number up.
    const pass = { ...hairPass(config), order: orderAfter(others) };
    return withPasses(described, [...others, regeneratedPass(manifest, pass)]);
  }
  // The chain is rewritten only if a hair pass was in it.
  return others.length < ensureChain(manifest).passes.length
    ? withPasses(described, others)
    : described;
}

/** Lays the changes over the block. Hair that is hidden stays in the filter, and stays hidden. */
export function changeHair(manifest: FilterManifest, changes: Partial<HairConfig>): FilterManifest {
  const stored = asObject(manifest.metadata?.hair);
  // Enabled is forced on unless the changes say otherwise, because setHair would drop a hidden
  // block instead of updating it.
  const changed = setHair(manifest, merge(stored, { enabled: true, ...changes }));
  if (stored.enabled !== false || changes.enabled !== undefined) return changed;
  const passes = ensureChain(changed).passes.map((pass) =>
    pass?.id === hairPassId ? { ...pass, enabled: false } : pass,
  );
  // Hiding comes after setHair has rebuilt everything, and covers both the pass and the block.
  return mergeAtPointer(withPasses(changed, passes), '/metadata/hair', { enabled: false });
}

function hairPass(config: HairConfig): ChainPass {
  const shader = stringOr(config.fragmentShader).trim()
    ? stringOr(config.fragmentShader)
    : passthroughShaderText;
  const inputs = asList(config.inputs) as PassInput[];
  return {
    id: hairPassId,
    shader,
    inputs: inputs.length > 0 ? inputs : [cameraInput],
    uniforms: asList(config.uniforms) as PassUniform[],
    enableFeedback: inputs.some((input) => input?.type === 'feedback') || undefined,
    ...(config.fragmentShaderFile && { shaderFile: config.fragmentShaderFile }),
  };
}
