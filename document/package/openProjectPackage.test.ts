/*
 * Checks that packages are cached by the identity of the store's manifest and assets, and that
 * without a project the promise rejects.
 */
import { expect, test } from 'vitest';
import { useProjectStore } from '../store/projectStore';
import { PackageReader } from './kelvraCodec';
import { buildEncryptedProjectPackage } from './openProjectPackage';

test('previews of one edit share a package; the next edit has its own', async () => {
  await expect(buildEncryptedProjectPackage()).rejects.toThrow('No project is open.');
  const { createNewProject, selectAsset, renameLayer } = useProjectStore.getState();
  createNewProject('hat');
  const first = buildEncryptedProjectPackage();
  // Selecting replaces neither object, so the second call gets the very same Blob, not an equal
  // one.
  selectAsset('x');
  expect(await buildEncryptedProjectPackage()).toBe(await first);
  renameLayer('pass', 'Glow');
  const { manifest } = await new PackageReader().next(await buildEncryptedProjectPackage());
  expect(JSON.stringify(manifest)).toContain('Glow');
});
