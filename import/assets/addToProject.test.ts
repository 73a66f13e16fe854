import { expect, test } from 'vitest';
import { setAtPointer } from '../../document/manifest/pointer';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import type { ProjectAsset } from '../../document/projectRecord';
import { editManifest } from '../../document/store/editManifest';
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
  // What refers to the file by its id, such as artwork on the face mask, finds the new version.
  expect(assets.some(({ id }) => id === 'old')).toBe(true);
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

test('a new version of a model keeps the springs that its author has tuned', () => {
  const { createNewProject } = useProjectStore.getState();
  createNewProject('Springs');
  const springChainsDetected = [{ name: 'ear', bones: ['ear_1', 'ear_2'] }];
  const springs = () => useProjectStore.getState().project!.manifest.assets?.hat?.springBones;
  addToProject({ asset: { ...hat('old', 1), springChainsDetected } });
  expect(springs()).toMatchObject({ enabled: false, chains: [{ name: 'ear' }] });
  const tuned = { enabled: true, chains: [{ name: 'ear', limit: 10, joints: [] }] };
  editManifest((manifest) => setAtPointer(manifest, '/assets/hat/springBones', tuned));
  addToProject({ asset: { ...hat('new', 2), springChainsDetected } });
  expect(springs()).toEqual(tuned);
});
