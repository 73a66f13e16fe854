import { useProjectStore } from '../../document/store/projectStore';

/** The open filter as the engine loads it. */
export async function buildEncryptedProjectPackage(): Promise<Uint8Array> {
  const { project } = useProjectStore.getState();
  if (!project) throw new Error('No project is open.');
  const { buildKelvraPackage } = await import('../../document/package/packageBuildModule');
  const { encryptKelvraPackage } = await import('../../document/package/kelvraCodec');
  return encryptKelvraPackage(buildKelvraPackage(project.manifest, project.assets));
}
