/*
 * Turns a chain pass of the filter into the state its editor shows, and compares such a state with
 * the pass it came from. The mirror uniform is shown as a flag and taken out of the uniform list,
 * so the user doesn't meet it twice. Without an existing pass, the state falls back to empty lists
 * and switches that are off.
 */
import { asList } from '../../base/json';
import type { ChainPass, PassInput, PassUniform } from '../../document/filterManifest';
import {
  buildCustomPass,
  type CustomPassState,
  mirrorInputXUniform,
} from '../../document/manifest/chainPasses';
import { feedbackUniform } from './passReference';

type ExtraInput = CustomPassState['extraInputs'][number];

const isExtra = (input: PassInput) => input?.type === 'asset' || input?.type === 'depth_mask';

/** What the editor shows of the filter's custom pass, or of a new one. */
export function customPassState(existing?: ChainPass): CustomPassState {
  const uniforms = asList(existing?.uniforms) as PassUniform[];
  return {
    id: 'custom_pass',
    feedback: existing?.enableFeedback ?? false,
    feedbackUniform,
    after3D: existing?.after3D ?? false,
    platformMirrorFlag: uniforms.some((uniform) => uniform?.name === mirrorInputXUniform.name),
    extraInputs: (asList(existing?.inputs) as PassInput[])
      .filter(isExtra)
      .map(({ type, uniformName, source }) => ({ type, uniformName, source }) as ExtraInput),
    uniforms: uniforms.filter((uniform) => uniform?.name !== mirrorInputXUniform.name),
    triggers: existing?.triggers ?? [],
  };
}

/** Whether applying would change the filter. */
export function isApplied(shader: string, state: CustomPassState, existing?: ChainPass): boolean {
  if (!existing) return false;
  // The existing id is put back because a differing id alone would count as a change. Comparing
  // JSON text also makes key order matter.
  const built = { ...buildCustomPass(shader, state, existing), id: existing.id };
  return JSON.stringify(built) === JSON.stringify(existing);
}
