import { expect, test } from 'vitest';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { addToProject } from './addToProject';
import { uniqueSequenceName } from './sequences';

const hat = (id: string, byte: number): ProjectAsset => ({
  id,
  type: 'model',
  name: 'hat.glb',
  originalPath: 'assets/hat.glb',
  data: Uint8Array.of(byte),
  metadata: { vertexCount: byte },
});

test('a new version of a model also replaces the file of its copies, which ship the same one', () => {
  const { createNewProject, duplicateAsset } = useProjectStore.getState();
  createNewProject('Hats');
  addToProject({ asset: hat('old', 1) });
  duplicateAsset('old');
  addToProject({ asset: hat('new', 2) });

  const { manifest, assets } = useProjectStore.getState().project!;
  expect(assets.map(({ data, metadata }) => [data![0], metadata.vertexCount])).toEqual([
    [2, 2],
    [2, 2],
  ]);
  expect(buildKelvraPackage(manifest, assets).assets.get('assets/hat.glb')).toEqual(
    Uint8Array.of(2),
  );
});

test('a clip never gets the folder in which an opened package has its frames', () => {
  const { createNewProject, addAsset } = useProjectStore.getState();
  createNewProject('Rain');
  const originalPath = 'assets/rain/frame000001.png';
  addAsset({ id: 'f', type: 'texture', name: 'frame000001.png', originalPath, metadata: {} });
  expect(uniqueSequenceName('rain')).toBe('rain_2');
});
