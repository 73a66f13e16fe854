/*
 * Exercises the readers and setters for model entries, with their animation, physics, spring bones
 * and anchors, and the export of the face mask. The recurring concerns are that edits leave their
 * input untouched, that older or loose spellings read in one form, and that entries can be
 * addressed by key, file name or pointer, depending on the function.
 */
import { expect, test, vi } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { isHandAnchored, setGameWorldByFile, setHandAttachment } from './anchors';
import { prepareFaceMaskForExport } from './faceMaskExport';
import {
  compactScale,
  readEntryScale,
  readModelAnimation,
  readModelTransform,
  setModelAnimation,
  setModelMaterial,
  setModelPhysics,
  writeModelTransform,
} from './modelEntries';
import { readSpringBones, readSpringJointParams, setSpringJointParams } from './springBones';

/**
 * A manifest with a single model under the key "head"; the given members are laid over its type
 * and file.
 */
const model = (entry: object): FilterManifest => ({
  assets: { head: { type: 'model3d', file: 'head.glb', ...entry } },
});

test('three equal scales are stored as one', () => {
  // Deviations of 0.00005 count as equal and collapse to one number, while 0.001 keeps the list.
  expect(compactScale([1, 1.00005, 0.99995])).toBe(1);
  expect(compactScale([1, 1.001, 1])).toEqual([1, 1.001, 1]);
  // A lone number serves all three axes, with or without a list around it. A bad component takes
  // the first one's value, so [2, 'x', 3] gives [2, 2, 3], and a word gives 1 throughout.
  expect([2, [2], [2, 'x', 3], 'big'].map((scale) => readEntryScale({ scale }))).toEqual([
    [2, 2, 2],
    [2, 2, 2],
    [2, 2, 3],
    [1, 1, 1],
  ]);
});

test('a transform is read as it was written', () => {
  const transform = { position: [1, 2, 3], rotation: [0, 90, 0], scale: [2, 2, 2] } as const;
  // Written and read by file name, although the entry's key is "head".
  const placed = writeModelTransform(model({}), 'head.glb', transform);
  expect(placed.assets?.head?.scale).toBe(2);
  expect(readModelTransform(placed, 'head.glb')).toEqual(transform);
  // An entry without the type model3d has no transform to read, even if its file is a ".glb".
  expect(readModelTransform({ assets: { head: { file: 'head.glb' } } }, 'head')).toBeUndefined();
});

test('setters build new entries and touch nothing but models', () => {
  const manifest = model({ material: { skin: {} }, animation: { clip: 'a' } });
  // A deep copy, so that a change made in place at any depth would show below.
  const before = structuredClone(manifest);
  // Empty settings remove the member rather than store an empty object.
  expect(setModelAnimation(manifest, 'head', {}).assets?.head).not.toHaveProperty('animation');
  expect(setModelMaterial(manifest, 'head', {}).assets?.head).not.toHaveProperty('material');
  expect(manifest).toEqual(before);

  const picture = { assets: { head: { type: 'image', file: 'head.png' } } };
  const untouched = setModelMaterial(picture, 'head', { a: 1 });
  // The manifest is a new object even here, but the image entry inside it is the very same one.
  expect(untouched).not.toBe(picture);
  expect(untouched.assets?.head).toBe(picture.assets.head);
});

test('both words for the speed are understood', () => {
  // Storing writes the speed under both names, and reading fills in the missing one.
  const stored = setModelAnimation(model({}), 'head', { clip: 'a', playbackSpeed: 2 });
  expect(stored.assets?.head?.animation).toEqual({ clip: 'a', playbackSpeed: 2, speed: 2 });
  expect(readModelAnimation(model({ animation: { speed: 3 } }), 'head')).toEqual({
    speed: 3,
    playbackSpeed: 3,
  });
});

test("a draft of the physics stays apart from the model's own", () => {
  const draft = { boneGroups: [{ bones: ['a'] }] };
  const stored = setModelPhysics(model({}), 'head', draft);
  // Changes the draft after it was stored; a shared array would carry "b" into the manifest.
  draft.boneGroups[0]!.bones.push('b');
  expect(stored.assets?.head?.physics).toEqual({ boneGroups: [{ bones: ['a'] }] });
});

test('older spring bones are read in the new form', () => {
  // Mixes both spellings of a joint, a bare bone name and an object. The bare one has to come out
  // as an object with a bone.
  const springBones = { chains: [{ joints: ['a', { bone: 'b', frequencyHz: 3 }] }] };
  const manifest = model({ springBones: { ...springBones, teleportRotationThreshold: 90 } });
  const before = structuredClone(manifest);
  expect(readSpringBones(manifest, 'head.glb')).toEqual({
    chains: [{ joints: [{ bone: 'a' }, { bone: 'b', frequencyHz: 3 }] }],
    teleportDegrees: 90,
  });
  const params = () => readSpringJointParams(manifest, '/assets/head');
  // The frequency comes from joint "b", as "a" has none. No damping is stored, so 0.4 is filled in
  // by the reader, and the values don't count as authored until they are set.
  expect(params()).toEqual({ frequencyHz: 3, dampingRatio: 0.4, authored: false });
  const tuned = setSpringJointParams(manifest, '/assets/head', { frequencyHz: 5, dampingRatio: 1 });
  expect(readSpringJointParams(tuned, '/assets/head')).toEqual({
    frequencyHz: 5,
    dampingRatio: 1,
    authored: true,
  });
  expect(manifest).toEqual(before);
  // A model without spring bones doesn't gain any by being tuned.
  expect(setSpringJointParams(model({}), '/assets/head', {}).assets?.head).toEqual(
    model({}).assets?.head,
  );
});

test('a model moves between hand and face', () => {
  const onHand = setHandAttachment(model({}), '/assets/head', 'hand');
  // The finger and its two landmarks are filled in, since the call names nothing but the hand.
  expect(onHand.assets?.head).toMatchObject({
    faceOcclusion: false,
    handAnchor: { enabled: true, finger: 'ring', startLandmark: 13, endLandmark: 14 },
  });
  expect(isHandAnchored(onHand.assets?.head)).toBe(true);
  expect(onHand.metadata?.handTrackingRequired).toBe(true);
  const onFace = setHandAttachment(onHand, '/assets/head', 'face');
  expect(isHandAnchored(onFace.assets?.head)).toBe(false);
  // Going back to the face removes the member instead of setting it to true, so no trace of the
  // hand's override is left.
  expect(onFace.assets?.head).not.toHaveProperty('faceOcclusion');
});

test('a file that no entry names leaves the manifest as it is', () => {
  const manifest = model({});
  expect(setGameWorldByFile(manifest, 'hat.glb', true)).toBe(manifest);
});

// Source text in the mask asks for the renderer. Blank text, a mask beside required face tracking
// and a disabled mask don't, and the member is then missing rather than false.
test.each([
  [{ fragmentShader: 'void main() {}' }, {}, true],
  [{ fragmentShader: '  ' }, {}, undefined],
  [{ fragmentShaderFile: 'a.frag' }, { faceTrackingRequired: true }, undefined],
  [{ fragmentShaderFile: 'a.frag', enabled: false }, {}, undefined],
])('the mask %o asks for the 3D renderer when it has to', (mask, metadata, required) => {
  // Replaces console.log for the run, so that the export can't print into the test's output.
  vi.spyOn(console, 'log').mockReturnValue();
  // The row's members come last, so that "enabled: false" overrides the default.
  const faceMask = { enabled: true, shaderMode: 'shader', ...mask };
  const exported = prepareFaceMaskForExport({ metadata: { ...metadata, faceMask } });
  expect(exported.metadata?.requires3DRenderer).toBe(required);
});
