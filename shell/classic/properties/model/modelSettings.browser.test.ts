/*
 * Checks that applying a model's settings writes the right things to the manifest and leaves the
 * rest alone. Each test opens a project with one hat in the real project store, calls the
 * functions of modelSettings, and reads the manifest entry back.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../../../base/json';
import { defaultManifest } from '../../../../document/manifest/defaultManifest';
import { deleteAtPointer } from '../../../../document/manifest/pointer';
import { editManifest } from '../../../../document/store/editManifest';
import { useProjectStore } from '../../../../document/store/projectStore';
import { sizedModel } from '../../../../gltf/testing/sizedModel';
import { modelPlacementPresets } from '../../../../scene/models/placementPresets';
import { applyAnimation, applyTransform, setTransform, takePlace } from './modelSettings';

/**
 * The manifest goes in before the asset, and the entry key and the asset id are both "hat".
 * Settings are spread last, so they can override the type or file.
 */
function openHat(settings: object, data?: Uint8Array) {
  const { createNewProject, updateManifest, addAsset } = useProjectStore.getState();
  createNewProject('Hat');
  const hat = { type: 'model3d', file: 'hat.glb', ...settings };
  updateManifest({ ...defaultManifest, assets: { hat } });
  addAsset({ id: 'hat', type: 'model', name: 'hat.glb', data, metadata: {} });
}

/**
 * Read afresh at each call, because edits replace state in the store and a kept reference would
 * miss them.
 */
const model = () => useProjectStore.getState().project!.assets[0]!;
const entry = () => useProjectStore.getState().project!.manifest.assets!.hat as JsonObject;

test.each([
  ['a reaction', { when: 'mouth', autoplay: false }, { when: 'mouth', autoplay: false, speed: 1 }],
  ['no autoplay', { autoplay: false, loop: true }, { autoplay: false, loop: true, speed: 1 }],
  ['what a new model does', { trigger: '', autoplay: true, loop: true }, undefined],
])('applying an animation keeps %s', (_, animation, applied) => {
  openHat({ animation });
  // The asset has no animation of its own here, so the settings come out of the manifest and have
  // to survive being written back.
  applyAnimation(model());
  // An expected value of undefined means that the entry must hold no animation at all.
  expect(entry().animation).toEqual(applied && expect.objectContaining(applied));
});

test.each([
  ['a model without a pin', {}, 'canonical'],
  ['no pinned model', { faceAnchor: { preset: 'chin' } }, { preset: 'chin' }],
  ['no model on the hand', { handAnchor: { enabled: true } }, undefined],
])('a usual place has %s count from the head’s centre', (_, pin, faceAnchor) => {
  // Only the model without any pin should gain the anchor; an existing face or hand pin must come
  // through unchanged.
  openHat(pin);
  setTransform(model(), { position: [0, 10, 0], faceAnchor: 'canonical' });
  applyTransform(model());
  expect(entry()).toMatchObject({ ...pin, position: [0, 10, 0] });
  expect(entry().faceAnchor).toEqual(faceAnchor);
  // Another editor may take the pin off again.
  editManifest((manifest) => deleteAtPointer(manifest, '/assets/hat/faceAnchor'));
  // The first apply cleared the anchor from the asset, so a second one must not bring it back.
  applyTransform(model());
  expect(entry()).not.toHaveProperty('faceAnchor');
});

test('a model in metres keeps its size in a usual place, and a reset brings it back to the nose', () => {
  openHat({ scale: 100 }, sizedModel(0.25));
  const [earrings, reset] = ['Earrings', 'Reset'].map(
    (wanted) => modelPlacementPresets.find(({ name }) => name === wanted)!,
  );
  takePlace(model(), earrings!, 'canonical');
  applyTransform(model());
  // Half of the 100 that the reset gives below: preset sizes are relative to the model's starting
  // scale, not absolute.
  expect(entry()).toMatchObject({ scale: 50, faceAnchor: 'canonical' });
  takePlace(model(), reset!, 'nose');
  applyTransform(model());
  expect(entry()).toMatchObject({ scale: 100, position: [0, 0, 0] });
  expect(entry()).not.toHaveProperty('faceAnchor');
});
