/*
 * Checks how edits to shader passes come out as manifest data: a pass built from the editor's
 * state, its rebuild over an existing pass, and edits addressed by pointer. The tests that build
 * passes share one blank state and override only what they need. Comparisons with toEqual treat an
 * undefined property as absent, while the final check uses toBe to ask for the very same object.
 */
import { expect, test } from 'vitest';
import type { ChainPass, FilterManifest } from '../filterManifest';
import {
  buildCustomPass,
  type CustomPassState,
  setPassInputSource,
  setPassPlacement,
} from './chainPasses';

const state: CustomPassState = {
  id: 'custom_pass',
  feedback: false,
  feedbackUniform: 'u_feedback',
  after3D: false,
  platformMirrorFlag: false,
  extraInputs: [],
  uniforms: [],
  triggers: [],
};

test('a pass declares what the editor lists and what its shader needs', () => {
  const pass = buildCustomPass('void main() {}', {
    ...state,
    extraInputs: [
      { type: 'asset', uniformName: 'u_none' },
      { type: 'asset', uniformName: 'u_sky', source: 'sky' },
      { type: 'depth_mask', uniformName: 'u_depth' },
      { type: 'depth_mask', uniformName: ' ' },
    ],
    uniforms: [
      { name: 'mirrorInputX', type: 'int' },
      { name: 'amount', type: 'float' },
      { name: 'count', type: 'int' },
    ],
    triggers: [{ uniform: 'amount' }, { uniform: 'count' }],
  });
  // u_none drops out for want of a source and the blank name for being blank, while u_depth needs
  // no source. mirrorInputX goes because the flag is off and the shader never mentions it. The
  // count trigger goes because only floats can be driven.
  expect(pass).toEqual({
    id: 'custom_pass',
    shader: 'void main() {}',
    inputs: [
      { type: 'video', uniformName: 'inputImageTexture' },
      { type: 'asset', uniformName: 'u_sky', source: 'sky' },
      { type: 'depth_mask', uniformName: 'u_depth' },
    ],
    uniforms: [
      { name: 'amount', type: 'float' },
      { name: 'count', type: 'int' },
    ],
    triggers: [{ uniform: 'amount' }],
  });
  const mirrored = buildCustomPass('int x = mirrorInputX;', state);
  expect(mirrored.uniforms?.map(({ name }) => name)).toEqual(['mirrorInputX']);
  // The search looks for whole words, so mirrorInputX2 doesn't count as mirrorInputX.
  expect(buildCustomPass('int mirrorInputX2;', state).uniforms).toEqual([]);
});

test('what the editor can not show survives a rebuild', () => {
  const sequence = { type: 'sequence', uniformName: 'seq', source: 'clouds' } as const;
  const existing: ChainPass = {
    id: 'old',
    name: 'Glow',
    inputs: [{ type: 'feedback', uniformName: 'u_feedback' }, sequence],
    enableFeedback: true,
    after3D: true,
    triggers: [{ uniform: 'gone' }],
  };
  // Feedback, after3D and triggers follow the blank state, so the old ones go; the sequence input
  // stays because its type isn't editable there.
  const rebuilt = buildCustomPass('s', state, existing);
  expect(rebuilt).toEqual({
    id: 'custom_pass',
    name: 'Glow',
    shader: 's',
    inputs: [{ type: 'video', uniformName: 'inputImageTexture' }, sequence],
    uniforms: [],
  });
});

test('placement and input edits address one pass', () => {
  const sky = { type: 'asset', uniformName: 'u_sky' } as const;
  const manifest: FilterManifest = {
    chain: { passes: [{ id: 'a', inputs: [sky] }, { id: 'b' }] },
  };
  const over = setPassPlacement(manifest, '/chain/passes/1', 'overEverything');
  expect(over.chain?.passes?.[1]).toEqual({ id: 'b', after3D: true });
  expect(setPassPlacement(over, '/chain/passes/1', 'behindThe3D')).toEqual(manifest);
  const sourced = setPassInputSource(manifest, '/chain/passes/0', 0, 'sky');
  expect(sourced.chain?.passes?.[0]?.inputs).toEqual([{ ...sky, source: 'sky' }]);
  // Pass b has no inputs, so there is nothing to edit.
  expect(setPassInputSource(manifest, '/chain/passes/1', 0, 'sky')).toBe(manifest);
});
