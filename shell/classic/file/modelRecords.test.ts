/*
 * Checks how the settings typed for a model and those in the filter's manifest are kept in step by
 * `keepModelRecords`. The tests share one store and one subscription, which starts when the module
 * loads and ends after the last test, so each test begins by loading a project of its own. They
 * then type settings through the store, store the drafts or take a recovery copy, and compare the
 * assets with the manifest.
 */
import { afterAll, expect, test, vi } from 'vitest';
import type { JsonObject } from '../../../base/json';
import type { ProjectAsset } from '../../../document/projectRecord';
import {
  contentsToRecover,
  isAnyEditorUnsaved,
  storeDrafts,
} from '../../../document/session/sessionParts';
import { endUndoStep, useProjectStore } from '../../../document/store/projectStore';
import { applyTransform } from '../properties/model/modelSettings';
import { keepModelRecords } from './modelRecords';

/**
 * The function itself, not a state: each `store()` reads the store anew, which matters after every
 * edit.
 */
const store = useProjectStore.getState;
const physics = { enabled: true, boneGroups: [] };
// `keepModelRecords` is called right here, so it already follows the store when the first test
// loads a project. What `afterAll` gets is the function that ends it.
afterAll(keepModelRecords());

const file = { id: 'hat', type: 'model', name: 'hat.glb', metadata: {} } as const;
// As an older session left it, before another editor changed the model.
const outdated = {
  transform: { position: [9, 9, 9], rotation: [0, 0, 0], scale: [1, 1, 1] },
  animationConfig: { trigger: 'tap', type: '', loop: true, playbackSpeed: 1 },
} as const;

/**
 * `entry` is spread last, so a test names only the settings it is about. By default the model
 * brings outdated settings, which opening has to replace with those of the entry.
 */
function open(entry: JsonObject, assets: readonly ProjectAsset[] = [{ ...file, ...outdated }]) {
  const manifest = { assets: { hat: { type: 'model3d', file: 'hat.glb', ...entry } } };
  store().loadProject({ version: '1.0', name: 'hat', created: 1, modified: 1, manifest, assets });
}

/**
 * The first asset, whatever it is; the test with three assets looks them up by id or order
 * instead.
 */
const model = () => store().project!.assets[0]!;
const entry = () => store().project!.manifest.assets!.hat;

test('an opened model has the settings of the filter, and keeps what is cleared cleared', () => {
  open({ position: [0, 5, 0], physics });
  expect(model().transform?.position).toEqual([0, 5, 0]);
  expect(model().animationConfig).toBeUndefined();
  expect(model().physicsConfig).toEqual(physics);
  // Taking over the settings of the filter must not look like an edit: nothing to save, nothing to
  // undo.
  expect([store().isDirty, store().canUndo()]).toEqual([false, false]);

  store().setAssetPhysicsConfig('hat', null);
  // The manifest still holds the physics at this point. Changing it must not bring them back to
  // the model, since only an opening or a new import copies settings over.
  store().updateManifest({ ...store().project!.manifest, description: 'edited' });
  expect(model().physicsConfig).toBeUndefined();
  // One undo is enough to bring the cleared physics back.
  store().undo();
  expect(model().physicsConfig).toEqual(physics);
});

// Entries that are bare, incomplete or oddly shaped, such as a scale of `[2]` or plain `2`.
// Reading them may fill gaps, but that alone must not rewrite them.
test.each<JsonObject>([
  {},
  { scale: [2], animation: { speed: 2, loop: true }, physics },
  { scale: 2, animation: { autoplay: true, loop: true }, physics: {} },
])('merely opening a filter is no edit: %o', async (entry) => {
  open(entry);
  expect(isAnyEditorUnsaved()).toBe(false);
  const { project } = store();
  // Compares with the manifest as loaded: a recovery copy must not tidy up what nobody typed.
  expect((await contentsToRecover(project!)).manifest).toEqual(project!.manifest);
});

test('what is typed for a model is in every copy of the filter, applied or not', async () => {
  open({ position: [0, 5, 0], physics });
  store().setAssetTransform('hat', { position: [0, 7, 0] });
  store().setAssetAnimationConfig('hat', { trigger: 'blink' });
  store().setAssetPhysicsConfig('hat', null);
  // Taken before the drafts are stored. The next expectation shows that making the copy leaves the
  // filter in the store as it was, with position 5 and the physics.
  const { manifest } = await contentsToRecover(store().project!);
  expect(entry()).toMatchObject({ position: [0, 5, 0], physics });

  // Ends the step in which the settings were typed. Storing the drafts must still join that step,
  // so that the one undo further down takes back both.
  endUndoStep();
  expect(await storeDrafts()).toBe(true);
  expect(entry()).toMatchObject({ position: [0, 7, 0], animation: { trigger: 'blink' } });
  expect(entry()).not.toHaveProperty('physics');
  // A recovery copy and a save must come to the same manifest.
  expect(store().project!.manifest).toEqual(manifest);

  store().undo();
  expect(entry()).toMatchObject({ position: [0, 5, 0], physics });
  expect(isAnyEditorUnsaved()).toBe(false);
});

test('what is typed for a model goes into no other one’s entry', async () => {
  const leftover = { ...file, ...outdated, id: 'old', originalPath: 'assets/old/hat.glb' };
  const twin = { ...file, ...outdated, id: 'twin' };
  // Three models are called `hat.glb`, but the filter has one entry. The expected keys further
  // down show that it belongs to `file`, the second.
  open({ position: [0, 5, 0] }, [twin, file, leftover]);
  // A model without an entry is compared with its own settings, so even the outdated position `[9,
  // 9, 9]` counts as nothing typed.
  expect(isAnyEditorUnsaved()).toBe(false);
  store().setAssetTransform('old', { position: [1, 1, 1] });
  store().setAssetTransform('hat', { position: [0, 7, 0] });
  // Stores position 7 for `hat` and leaves out what was typed for `old`, as that model has no
  // entry to write to.
  await storeDrafts();
  expect(store().project!.manifest.assets).toEqual({
    hat: expect.objectContaining({ position: [0, 7, 0] }),
  });
  expect(isAnyEditorUnsaved()).toBe(false);

  vi.stubGlobal('navigator', { platform: '' });
  // The last asset is `old`. Applying its transform on purpose does create an entry, and since the
  // key `hat` is taken it becomes `hat_2`.
  applyTransform(store().project!.assets.at(-1)!);
  expect(store().project!.manifest.assets).toMatchObject({
    hat: { position: [0, 7, 0] },
    hat_2: { file: 'assets/old/hat.glb', position: [1, 1, 1] },
  });
  expect(store().project!.assets.map(({ manifestKey }) => manifestKey)).toEqual([
    undefined,
    'hat',
    'hat_2',
  ]);
});

test('a usual place is saved with its pin, which another editor may take off again', async () => {
  open({});
  // The pin alone makes a transform count as typed, even where the position equals the stored one.
  store().setAssetTransform('hat', { position: [0, 7, 0], faceAnchor: 'canonical' });
  await storeDrafts();
  expect(entry()).toMatchObject({ position: [0, 7, 0], faceAnchor: 'canonical' });
  store().updateManifest({
    assets: { hat: { type: 'model3d', file: 'hat.glb', position: [0, 7, 0] } },
  });
  // Passes only if the first save took the pin off the model's own transform. A pin left there
  // would still count as typed and be written back into the entry.
  await storeDrafts();
  expect(entry()).not.toHaveProperty('faceAnchor');
});

test('a model that is imported for settings which are there already takes them over', () => {
  // Starts with an entry whose file is missing from the assets; the import below supplies it.
  open({ physics }, []);
  store().addAsset(file);
  expect(model().physicsConfig).toEqual(physics);
  expect(isAnyEditorUnsaved()).toBe(false);
});
