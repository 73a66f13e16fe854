/*
 * Covers two things about models on stage: reading a dragged object's placement back into stored
 * values, and choosing which files are shown, with values from the manifest or else from the
 * file's record. The expected lists follow the order of the files, not that of the manifest.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../../document/filterManifest';
import { withEntryKeys } from '../../../document/manifest/entryKeys';
import type { ProjectAsset } from '../../../document/projectRecord';
import { placeModel, readPlacement } from '../../rig/placement';
import { findManifestKeyForAsset, listShownModels } from './shownModels';

const model = (name: string, patch: Partial<ProjectAsset> = {}): ProjectAsset => ({
  ...{ id: name, type: 'model', name, originalPath: `assets/${name}`, metadata: {} },
  ...patch,
});

test('a dragged model is stored without its pin, and a tiny one keeps its size', () => {
  const object = new Object3D();
  const offsets = { position: [0, 1, 0], rotation: [0, 90, 0] } as const;
  placeModel(object, { position: [0, 2, 0], rotation: [10, 0, 0], scale: [1, 1, 1] }, offsets);
  // Stands in for a drag with the handles. The z of 0.04 is rounded away, and 1.23456 becomes
  // 1.235, but 0.00012 must come back whole: rounded to three decimals it would be zero.
  object.position.z = 0.04;
  object.scale.set(0.00012, 0.0056, 1.23456);
  expect(readPlacement(object, offsets)).toEqual({
    position: [0, 2, 0],
    rotation: [10, 0, 0],
    scale: [0.00012, 0.0056, 1.235],
  });
});

test('models are shown unless hidden or switched off, each with its own entry', () => {
  const files = [
    model('head.glb', {
      transform: { position: [9, 9, 9], rotation: [0, 0, 0], scale: [3, 3, 3] },
    }),
    model('hidden.glb', { visible: false }),
    model('off.glb'),
    model('hat.glb'),
    model('free.glb', {
      transform: { position: [1, 0, 0], rotation: [0, 0, 0], scale: [2, 2, 2] },
    }),
  ];
  // The texture shares the stem "head" with a model, yet its position must not reach it. The hat's
  // entry names no file, so the lookups below use the assets that withEntryKeys returns.
  const manifest = {
    assets: {
      picture: { type: 'texture', file: 'head.png', position: [7, 7, 7] as const },
      head: { type: 'model3d', file: 'head.glb', position: [0, 1, 0] as const, scale: 2 },
      off: { type: 'model3d', file: 'off.glb', enabled: false },
      hat: { type: 'model3d', scale: [1, 2, 1] as const },
    },
  };
  const { assets } = withEntryKeys({ manifest: manifest as FilterManifest, assets: files });
  const shown = listShownModels({ manifest, assets } as never);
  expect(shown.map(({ asset, position, scale }) => [asset.name, position, scale])).toEqual([
    ['head.glb', [0, 1, 0], [2, 2, 2]],
    ['hat.glb', [0, 0, 0], [1, 2, 1]],
    ['free.glb', [1, 0, 0], [2, 2, 2]],
  ]);
  expect(findManifestKeyForAsset(manifest, 'hat.glb', assets)).toBe('hat');
  // A file without an entry is still shown, placed by its own transform, but has no key to write
  // to.
  expect(findManifestKeyForAsset(manifest, 'free.glb', assets)).toBeNull();
});
