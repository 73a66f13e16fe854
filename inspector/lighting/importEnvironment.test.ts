/*
 * Runs importEnvironment against an engine that is compiled for these tests, through a stubbed
 * window that offers a file picker and the engine bridge. Before each test a new project and a new
 * bridge are made; afterwards the bridge is shut down before the stubs are removed. The first test
 * follows a bake through the manifest and the package to an undo. The second goes through a failed
 * bake, a cancelled picker and a change of project during the bake.
 */
import { beforeEach, expect, vi } from 'vitest';
import { bindEngineLibrary } from '../../bridge/engine/bindEngineLibrary';
import { createEngineBridge } from '../../bridge/engine/engineBridge';
import { engineRuntime } from '../../bridge/engine/nodeRuntime';
import {
  compileEngine,
  engineFolder,
  testWithLibrary,
} from '../../bridge/engine/testEngine/compileEngine';
import { updateReflection } from '../../document/manifest/reflection';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { importEnvironment } from './importEnvironment';

const folder = engineFolder();
const store = useProjectStore.getState;

/**
 * The bytes can be empty because the import uses only the path, which the engine reads from, and
 * the file name.
 */
const picked = { filePath: '/sky.hdr', fileName: 'My Studio (2).hdr', data: new Uint8Array() };
const openFile = vi.fn(async (): Promise<typeof picked | null> => picked);

beforeEach(() => {
  store().createNewProject('Sky');
  const runtime = {
    ...engineRuntime,
    loadEngine: () => bindEngineLibrary(compileEngine(folder, 'baking')),
  };
  const kelvraNative = createEngineBridge(runtime, { invoke: async () => ({ result: null }) });
  vi.stubGlobal('window', { hostApi: { openFile }, kelvraNative });
  return async () => {
    await kelvraNative.shutdown();
    vi.unstubAllGlobals();
  };
});

testWithLibrary('a baked picture ships in the package, and one undo takes it back', async () => {
  const before = store().project!;
  const imported = await importEnvironment(() => undefined);
  const { diffuse, specular } = imported!.files;
  editManifest((manifest) =>
    updateReflection(manifest, {
      environment: imported!.name,
      environmentDiffuseFile: diffuse,
      environmentSpecularFile: specular,
    }),
  );
  expect(imported?.name).toBe('hdr_My_Studio__2_');
  // Both files get the same stamp, so their paths differ only in the part before the extension.
  expect(diffuse.replace('_diff.', '_spec.')).toBe(specular);
  const { manifest, assets } = store().project!;
  const contents = buildKelvraPackage(manifest, assets);
  expect(contents.assets.get(diffuse)).toEqual(new Uint8Array([7, 7, 7]));
  expect(contents.assets.get(specular)).toEqual(new Uint8Array([8, 8, 8, 8]));
  // Two added assets and one manifest edit came before, yet a single undo has to bring back both
  // lists.
  store().undo();
  expect(store().project).toMatchObject({ assets: before.assets, manifest: before.manifest });
});

testWithLibrary('what can’t be baked leaves the project as it was', async () => {
  openFile.mockImplementationOnce(async () => ({ ...picked, filePath: '/missing' }));
  await expect(importEnvironment(() => undefined)).rejects.toThrow();
  openFile.mockImplementationOnce(async () => null);
  expect(await importEnvironment(() => undefined)).toBeNull();
  expect(store().project?.assets).toEqual([]);

  // The author opens another filter while the engine bakes.
  const late = importEnvironment(() => store().createNewProject('Other'));
  // The callback runs after the import has noted which project is open, so the comparison after
  // the bake fails before a file is added.
  await expect(late).rejects.toThrow('Another project is open by now.');
  expect(store().project?.assets).toEqual([]);
});
