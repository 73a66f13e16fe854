/*
 * Duplicates a model through the real project store and checks the copy's key, trigger and title.
 * Both ways of copying have to give the same result: through the project's own file and, without
 * one, through the manifest entry alone.
 */
import { expect, test } from 'vitest';
import { buildLayerStack } from '../document/stack/layerStack';
import { useProjectStore } from '../document/store/projectStore';
import { duplicateModelRow } from './duplicateModelRow';

/**
 * Called anew for each use, since a state taken earlier would not show later changes.
 */
const store = useProjectStore.getState;

test.each([true, false])('the copy of a model reacts by itself; with its own file: %s', (isOwn) => {
  store().createNewProject('hats');
  const animation = { when: 'wink', action: 'play' };
  const hat = { type: 'model3d', file: 'hat.glb', animation };
  const triggers = { wink: { binding: 'event', gesture: 'wink' } };
  store().updateManifest({ metadata: {}, assets: { hat }, triggers });
  if (isOwn) store().addAsset({ id: 'hat', type: 'model', name: 'hat.glb', metadata: {} });
  const before = store().project!.manifest;

  const row = buildLayerStack(before).find(({ id }) => id === 'asset:hat')!;
  expect(duplicateModelRow(row)).toBe('hat_2');
  // The copy gets a trigger of its own with equal contents, while the original's entry and trigger
  // stay as they were.
  expect(store().project!.manifest).toMatchObject({
    assets: { hat, hat_2: { animation: { when: 'wink_2', action: 'play' } } },
    triggers: { ...triggers, wink_2: triggers.wink },
  });
  // The copies of a copy and of a renamed model are numbered after the original.
  const rows = () => buildLayerStack(store().project!.manifest, store().project!.assets);
  // The title hat (2) loses its number first, and 2 is taken, so this copy becomes hat (3).
  duplicateModelRow(rows().find(({ id }) => id === 'asset:hat_2')!);
  store().renameLayer('asset:hat', 'Crown');
  duplicateModelRow(rows().find(({ id }) => id === 'asset:hat')!);
  const titles = rows().flatMap(({ parentId, title }) => (parentId ? [title.toLowerCase()] : []));
  expect(titles).toEqual(['crown', 'hat (2)', 'hat (3)', 'crown (2)']);
});
