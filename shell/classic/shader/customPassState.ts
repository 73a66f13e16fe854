/*
 * Turns a filter's custom pass into the values the editor shows, and tells whether those values
 * still match the filter. A missing pass gives defaults, so a new pass and an existing one take
 * the same path. The mirror uniform is split off into a flag here, and `isApplied` hands shader
 * and state to `buildCustomPass` to compare the rebuilt pass with the stored one.
 */
import { asList, stringOr } from '../../../base/json';
import type { ChainPass, PassInput, PassUniform } from '../../../document/filterManifest';
import {
  buildCustomPass,
  type CustomPassState,
  mirrorInputXUniform,
} from '../../../document/manifest/chainPasses';
import { feedbackUniform } from './passReference';

type ExtraInput = CustomPassState['extraInputs'][number];

const isExtra = (input: PassInput) => input?.type === 'asset' || input?.type === 'depth_mask';

/** What the editor shows of the filter's custom pass, or of a new one. */
export function customPassState(existing?: ChainPass): CustomPassState {
  const uniforms = asList(existing?.uniforms) as PassUniform[];
  const inputs = asList(existing?.inputs) as PassInput[];
  return {
    id: 'custom_pass',
    feedback: existing?.enableFeedback ?? false,
    // Its shader knows the last frame by this name.
    feedbackUniform:
      inputs.find((input) => input?.type === 'feedback')?.uniformName || feedbackUniform,
    after3D: existing?.after3D ?? false,
    platformMirrorFlag: uniforms.some((uniform) => uniform?.name === mirrorInputXUniform.name),
    extraInputs: inputs
      .filter(isExtra)
      .map(({ type, uniformName, source }) => ({ type, uniformName, source }) as ExtraInput),
    uniforms: uniforms.filter((uniform) => uniform?.name !== mirrorInputXUniform.name),
    triggers: existing?.triggers ?? [],
  };
}

export const customPassShader = (existing?: ChainPass) => stringOr(existing?.shader);

/** Whether the filter holds all that the editor shows. */
export function isApplied(shader: string, state: CustomPassState, existing?: ChainPass): boolean {
  const isUntouched = isSame(
    [shader, state],
    [customPassShader(existing), customPassState(existing)],
  );
  // Without a stored pass there is nothing to rebuild, so just the untouched defaults count as
  // applied.
  if (isUntouched || !existing) return isUntouched;
  // The stored id is put over the built one, so a differing id alone doesn't count as a change.
  return isSame({ ...buildCustomPass(shader, state, existing), id: existing.id }, existing);
}

/**
 * Compares JSON text: key order matters, while a key holding undefined equals a missing one.
 */
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
