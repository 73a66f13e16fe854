import type { ProjectRecord } from '../projectRecord';
import { useProjectStore } from '../store/projectStore';
import type { SuccessivePackages } from './kelvraCodec';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

let packages: SuccessivePackages | undefined;
let latest: (Contents & { readonly file: Promise<Blob> }) | undefined;

/**
 * The open filter as engines load it. The preview, the floating window and the phones all ask for it
 * after an edit, and share what the first of them had built.
 */
export function buildEncryptedProjectPackage(): Promise<Blob> {
  const { project } = useProjectStore.getState();
  if (!project) return Promise.reject(new Error('No project is open.'));
  const { manifest, assets } = project;
  if (latest?.manifest === manifest && latest.assets === assets) return latest.file;
  const build = { manifest, assets, file: buildPackage({ manifest, assets }) };
  latest = build;
  build.file.catch(() => {
    if (latest === build) latest = undefined;
  });
  return build.file;
}

/** Lets go of the last package, which is as large as the whole filter, once no preview runs. */
export function forgetProjectPackage(): void {
  packages = undefined;
  latest = undefined;
}

async function buildPackage({ manifest, assets }: Contents): Promise<Blob> {
  const { buildKelvraPackage } = await import('./packageBuildModule');
  const { SuccessivePackages } = await import('./kelvraCodec');
  packages ??= new SuccessivePackages();
  return packages.next(buildKelvraPackage(manifest, assets));
}
