/*
 * Drives the editor together with the project store, then the manifest changes that finishing
 * leads to. An open working copy goes into what is saved, while the project's own manifest waits
 * until the editing is finished. The other tests follow undo through strokes and removals, and
 * decide when a filter that loses its warp stops asking for the face. The stores are shared, so
 * each test first gets a new project and a newly opened editor.
 */
import { beforeEach, expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import { contentsToSave } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import type { Reshape2dStroke } from './reshape2dAsset';
import { withReshape2d } from './reshapeBlock';
import { useReshape2dEditor } from './reshapeEditor';
import { currentReshape2dText, finishReshape, openReshapeEditor } from './reshapeSession';

const editor = () => useReshape2dEditor.getState();
const project = () => useProjectStore.getState().project!;
const stroke: Reshape2dStroke = {
  brush: 'bloat',
  centre: { u: 0.4, v: 0.4 },
  radius: 0.3,
  strength: 0.5,
};

beforeEach(() => {
  useProjectStore.getState().createNewProject('first');
  openReshapeEditor();
});

test('strokes are saved and seen while the editor is open, and go to their own project only', async () => {
  // Without strokes, saving has to pass on the same manifest object, not an equal copy.
  expect((await contentsToSave(project())).manifest).toBe(project().manifest);
  editor().addStroke(stroke);
  expect(useProjectStore.getState().isDirty).toBe(true);
  expect(currentReshape2dText()).toContain('bloat');
  const saved = (await contentsToSave(project())).manifest;
  expect(saved.metadata?.faceReshape2d).toMatchObject({
    features: [{ name: 'Feature 1', strokes: [stroke] }],
  });
  // The stroke is in the saved contents only; the project gets it from `finishReshape` below.
  expect(project().manifest.metadata?.faceReshape2d).toBeUndefined();

  finishReshape(editor().asset);
  expect(project().manifest).toEqual(saved);
  useProjectStore.getState().renameLayer('meta:beauty', 'Glow');
  // Opening and finishing without an edit must leave the same project object, even though its
  // manifest already holds a warp.
  const before = project();
  openReshapeEditor();
  finishReshape(editor().asset);
  expect(project()).toBe(before);
  openReshapeEditor();
  editor().addStroke(stroke);
  // A new project closes the editor and leaves no text of the open stroke behind, so the second
  // project can't take it over.
  useProjectStore.getState().createNewProject('second');
  expect(editor().open).toBe(false);
  expect(currentReshape2dText()).toBe('');
});

test('strokes go to the active feature, which the next one follows when it is removed', () => {
  editor().addStroke(stroke);
  const [first] = editor().asset.features;
  // The added feature becomes active at once, so the next two strokes go to it and the undo takes
  // one of them back.
  const second = editor().addFeature();
  editor().addStroke(stroke);
  editor().addStroke(stroke);
  editor().undoStroke();
  expect(editor().asset.features.map(({ strokes }) => strokes.length)).toEqual([1, 1]);
  editor().removeFeature(second);
  expect(editor().activeFeatureId).toBe(first!.id);
  editor().clearFeature(first!.id);
  expect(editor().asset.features.map(({ strokes }) => strokes.length)).toEqual([0]);
  // The first undo brings back the cleared stroke and with it the asset that the removal had made.
  // The second finds the entry of that asset and restores the removed feature, active as before.
  editor().undoStroke();
  editor().undoStroke();
  expect(editor().activeFeatureId).toBe(second);
  // No removal is left to take back, so this one takes the last stroke of the active second
  // feature.
  editor().undoStroke();
  expect(editor().asset.features.map(({ strokes }) => strokes.length)).toEqual([1, 0]);
});

const warp = {
  version: 1 as const,
  enabled: true,
  features: [{ id: 'a', name: 'A', intensity: 100, symmetric: true, strokes: [stroke] }],
};
const blink = { binding: 'event', gesture: 'longBlink' };
/**
 * A model counts as a user of the face unless it is anchored to the hand, as this one is.
 */
const ring = { type: 'model3d', handAnchor: { enabled: true } };
/**
 * The trigger sits several levels down in the material, where only a search through nested values
 * finds it.
 */
const fadingRing = { ...ring, material: { Gold: { dissolve: { trigger: blink } } } };
const none = { ...warp, features: [] };

test.each<[string, Partial<FilterManifest>, boolean]>([
  ['nothing else', {}, false],
  ['a blink trigger', { triggers: { blink: { gesture: 'longBlink' } } }, true],
  [
    'a sound that waits for a blink',
    { audio: { triggers: [{ asset: 'a', trigger: blink }] } },
    true,
  ],
  ['a ring that fades in by a blink', { assets: { ring: fadingRing } }, true],
  ['sounds and a ring', { audio: { tracks: [{ asset: 'a' }] }, assets: { ring } }, false],
  ['older beauty settings', { skinSmoothing: 0.4 }, true],
  ['a model on the face', { assets: { hat: { type: 'model3d' } } }, true],
  ['a shader', { chain: { passes: [{ id: 'glow', shader: 'void main() {}' }] } }, true],
  ['a game', { game: { script: 'main.lua' } as FilterManifest['game'] }, true],
])('without its warp, a filter with %s tracks faces: %o', (_name, change, isTracking) => {
  const manifest = { ...defaultManifest, ...change };
  // There was no warp to take out, so the flag keeps the value that the default manifest gave it.
  expect(withReshape2d(manifest, none).metadata?.faceTrackingRequired).toBe(true);
  // Adds the warp and takes it out again. The flag falls to false only if nothing else in the
  // filter needs the face.
  const { metadata } = withReshape2d(withReshape2d(manifest, warp), none);
  expect(metadata?.faceTrackingRequired).toBe(isTracking);
  expect(metadata).not.toHaveProperty('faceReshape2d');
});
