/*
 * Checks that reactions added to a manifest point to the right place, count as healthy and bring
 * no new export issues. Each add function returns a new manifest, which the next one builds on, so
 * the last manifest holds all three reactions.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { validateExport } from '../../document/rules/validateExport';
import { addMaterialDissolveTrigger, addMediaLayerReaction, addPassTrigger } from './addReaction';
import { collectReactions } from './collectReactions';

const manifest = {
  schemaVersion: '2.1',
  name: 'party',
  assets: {
    'a/b': { type: 'model3d', file: 'assets/hat.glb' },
    photo: { type: 'texture', file: 'assets/photo.png' },
  },
  layers: [{ id: 'my sticker', type: 'media', source: 'photo' }],
  chain: { passes: [{ id: 'glow', shader: 'x', uniforms: [{ name: 'amount', type: 'float' }] }] },
} as unknown as FilterManifest;

test('added reactions work on the device, and the export has nothing against them', () => {
  // A deep copy, compared at the end to prove that adding leaves the input manifest untouched.
  const before = structuredClone(manifest);
  const paths = ['assets/hat.glb', 'assets/photo.png'];
  // Issues the bare manifest already has are the baseline, so only new ones fail the test.
  const known = validateExport(manifest, paths).issues;
  const revealed = addMaterialDissolveTrigger(manifest, { assetKey: 'a/b' });
  const driven = addPassTrigger(revealed.manifest, { passIndex: 0, uniform: 'amount' });
  // The pointers below follow JSON Pointer escaping, so the key "a/b" appears as "a~1b".
  const shown = addMediaLayerReaction(driven.manifest, { layerIndex: 0, animated: false })!;
  expect([revealed.pointer, driven.pointer, shown.pointer]).toEqual([
    '/assets/a~1b/material/*/dissolve/trigger',
    '/chain/passes/0/triggers/0',
    '/layers/0/triggers/0',
  ]);
  expect(shown.manifest.triggers).toHaveProperty('my_sticker_reaction');
  expect(validateExport(shown.manifest, paths).issues).toEqual(known);
  const entries = collectReactions(shown.manifest, { assets: [], files: [] });
  expect(entries.map(({ health }) => health.ok)).toEqual([true, true, true]);
  expect(manifest).toEqual(before);
});

test('a layer takes no reaction where triggers have no names', () => {
  // Here triggers is a list, not an object keyed by name, so there is no name for the layer to
  // refer to.
  const old = { ...manifest, triggers: [{ uniform: 'amount' }] } as unknown as FilterManifest;
  expect(addMediaLayerReaction(old, { layerIndex: 0, animated: false })).toBeNull();
});
