/*
 * Holds the assembled contract to rules that its types cannot express: distinct names, filled-in
 * texts, gates that exist where they are needed, and fixed counts and order at the attach points.
 * The later tests cover the lookups, above all what they answer for names that are unknown or
 * belong elsewhere.
 */
import { expect, test } from 'vitest';
import { attachPointSymbols, uniformMeaningAt, uniformSummary } from './contractLookups';
import { findContractUniform, isEmittableAt, shaderContract } from './shaderContract';

const { attachPoints, uniforms, helpers } = shaderContract;

test('every entry has an index of its own and tells its story', () => {
  // Lookups go through a map by name, in which a repeated name would hide the earlier entry.
  expect(new Set(uniforms.map(({ name }) => name)).size).toBe(38);
  for (const entry of uniforms) {
    for (const [field, value] of Object.entries(entry)) {
      // Null and 0 pass on purpose: null marks a member that does not apply, and 0 is a valid
      // first-frame value.
      expect(value, `${entry.name}.${field}`).not.toBe('');
      expect(value, `${entry.name}.${field}`).toBeDefined();
    }
    expect(entry.meaning.startsWith(entry.summary)).toBe(true);
    // A texture unit is present exactly when the entry is a sampler.
    expect((entry.textureUnit === null) === (entry.glslType !== 'sampler2D')).toBe(true);
    if (entry.array) expect(entry.array.declareAs).toContain(`[${entry.array.maxCount}]`);
    if (entry.gateUniform) {
      const gate = findContractUniform(entry.gateUniform);
      expect(gate).toMatchObject({ glslType: 'int', status: 'stable' });
      // A gate must be bound wherever the value it guards is bound, or a shader there could not
      // test it.
      expect(gate?.attachPoints).toEqual(expect.arrayContaining([...entry.attachPoints]));
    }
  }
  expect(findContractUniform('u_landmarks2D')?.summary).toBe(
    'MediaPipe face-mesh landmarks in image space.',
  );
  expect(helpers[0]?.summary).toBe('Smooth 2D value noise in 0..1.');
});

test('attach points list what they bind, in catalogue order', () => {
  const { pre_3d: before, post_3d: after } = attachPoints;
  expect([before.symbols.length, before.advertisedSymbols.length]).toEqual([38, 30]);
  // Joined into one string, so that a change of order fails as well as a missing name: face names
  // stand before hand names, and those before the cutouts.
  expect(after.advertisedSymbols.join(' ')).toBe(
    'iTime time iResolution iChannel0Resolution iViewport u_hasFace u_landmarkCount u_landmarks2D u_faceLandmarks u_faceSize u_faceCenter u_hasHand u_handLandmarkCount u_handLandmarks u_handHandedness u_handConfidence segmentationMask u_hasSegmentationMask hairMatte u_hasHairMatte u_currentFrame',
  );
  expect(attachPoints.face_mask.uniformCount).toBe(20);
});

// u_faceCenter is stale and still counts as reliable, since only dead, degenerate and unmapped
// rule a name out. iTime fails at face_mask and feedback because entries list only pre_3d and
// post_3d. "constructor" guards against a lookup that would find members inherited by plain
// objects.
test.each([
  ['u_faceCenter', 'pre_3d', true],
  ['time', 'pre_3d', true],
  ['iViewport', 'post_3d', true],
  ['strength', 'pre_3d', false],
  ['u_viewMatrix', 'pre_3d', false],
  ['u_faceRotation', 'pre_3d', false],
  ['u_faceTransform', 'post_3d', false],
  ['iTime', 'face_mask', false],
  ['iTime', 'feedback', false],
  ['inputImageTexture', 'pre_3d', false],
  ['U_hasFace', 'pre_3d', false],
  ['constructor', 'pre_3d', false],
] as const)('%s at %s can be relied on: %s', (name, attachPoint, expected) => {
  expect(isEmittableAt(name, attachPoint)).toBe(expected);
});

test('the reference reads what holds at an attach point, and nothing for unknown names', () => {
  const name = uniforms.find(({ meaningByAttachPoint }) => meaningByAttachPoint)!.name;
  expect(uniformMeaningAt(name, 'post_3d')).not.toBe(uniformMeaningAt(name, 'pre_3d'));
  // An attach point without a text of its own falls back to the general meaning.
  expect(uniformMeaningAt(name, 'feedback')).toBe(findContractUniform(name)?.meaning);
  expect([uniformSummary('constructor'), attachPointSymbols('constructor')]).toEqual(['', []]);
});
