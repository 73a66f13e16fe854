/*
 * Takes one project through its whole life in a single test: built in the store, saved, reopened,
 * edited, exported, encrypted, decrypted and imported. Each stage works on the result of the one
 * before, so the order of the steps matters. State lives in the shared project store, while the
 * project file and the package are passed along as values. The last comparison builds a package
 * again from the imported one, so a loss on either side shows up.
 */
import { strToU8 } from 'fflate';
import { expect, it } from 'vitest';
import { addManifestAssetEntry } from '../manifest/assetEntries';
import { writeModelTransform } from '../manifest/modelEntries';
import { buildKelvraPackage } from '../package/buildPackage';
import { importKelvraPackage } from '../package/importPackage';
import { decryptKelvraPackage, encryptKelvraPackage } from '../package/kelvraCodec';
import { withPackageType } from '../package/packageType';
import type { ProjectAsset } from '../projectRecord';
import { validateExport } from '../rules/validateExport';
import { useProjectStore } from '../store/projectStore';
import { readProjectFile, writeProjectFile } from './projectFile';

const store = useProjectStore.getState;
/**
 * Reads the store afresh at each call, because a project held from earlier would not show later
 * updates.
 */
const project = () => store().project!;

/**
 * Registers the asset in the store and in the manifest, as both are needed for the export. The
 * bytes contain the file name, so swapped files would be noticed.
 */
function add(type: ProjectAsset['type'], originalPath: string, more: Partial<ProjectAsset> = {}) {
  const name = originalPath.slice(originalPath.lastIndexOf('/') + 1);
  const data = strToU8(`{"file":"${name}"}`);
  const asset = { id: name, type, name, originalPath, data, metadata: {}, ...more };
  store().addAsset(asset);
  store().updateManifest(addManifestAssetEntry(project().manifest, asset));
  return asset;
}

it('a filter survives being saved, reopened, exported and imported', async () => {
  store().createNewProject('Rain');
  const hat = add('model', 'assets/hat.glb');
  add('texture', 'assets/hat.png');
  const frames = [strToU8('1'), strToU8('2')];
  add('sequence', 'assets/rain', { data: frames[0], frames, frameCount: 2 });
  add('font', 'assets/fonts/ui.ttf');
  add('script', 'scripts/main.lua');
  const copyId = store().duplicateAsset(hat.id)!;
  // The state before saving, kept as the reference for what reopening returns.
  const edited = project();

  const reopened = await readProjectFile(Buffer.concat(await writeProjectFile(edited)));
  store().loadProject({ ...edited, ...reopened });
  expect(project().manifest).toEqual(edited.manifest);
  // `autoRecenter` is taken out of the comparison; the other fields must all come back.
  expect(project().assets).toEqual(
    edited.assets.map(({ autoRecenter, ...kept }) => expect.objectContaining(kept)),
  );

  const placement = { position: [7, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] } as const;
  const copy = project().assets.find(({ id }) => id === copyId)!;
  store().updateManifest(writeModelTransform(project().manifest, copy, placement));
  // Moving the duplicate must leave the original at its place, which shows that the two have
  // separate manifest entries after reopening.
  expect(project().manifest.assets).toMatchObject({
    hat: { position: [0, 0, 0] },
    hat_3: { position: [7, 0, 0] },
  });

  const built = buildKelvraPackage(withPackageType(project().manifest), project().assets);
  expect(validateExport(built.manifest, built.assets.keys()).blockers).toEqual([]);
  const decoded = await decryptKelvraPackage(await encryptKelvraPackage(built));
  const imported = importKelvraPackage(decoded);
  expect(imported.injected).toEqual([]);
  expect(imported.manifest).toEqual(built.manifest);
  const rebuilt = buildKelvraPackage(imported.manifest, imported.assets);
  // Spreading compares paths, bytes and the order of the entries.
  expect([...rebuilt.assets]).toEqual([...built.assets]);
});
