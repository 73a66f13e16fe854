import type { SuccessivePackages } from '../../document/package/kelvraCodec';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/registry';

let packages: SuccessivePackages | undefined;

// The next package starts with the last one, which is as large as the whole filter.
useEnginePreview.subscribe(({ running }, before) => {
  if (before.running && !running) packages = undefined;
});

/** The open filter as the engine loads it. Nobody may change the bytes. */
export async function buildEncryptedProjectPackage(): Promise<Uint8Array> {
  const { project } = useProjectStore.getState();
  if (!project) throw new Error('No project is open.');
  const { buildKelvraPackage } = await import('../../document/package/packageBuildModule');
  const { SuccessivePackages } = await import('../../document/package/kelvraCodec');
  packages ??= new SuccessivePackages();
  return packages.next(buildKelvraPackage(project.manifest, project.assets));
}
