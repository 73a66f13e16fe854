import type { ProjectRecord } from '../projectRecord';
import { useProjectStore } from '../store/projectStore';
import type { SuccessivePackages } from './kelvraCodec';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

let packages: SuccessivePackages | undefined;
let latest: (Contents & { readonly bytes: Promise<Uint8Array> }) | undefined;

/**
 * The open filter as engines load it. The preview, the floating window and the phones all ask for it
 * after an edit, and share what the first of them had built. Nobody may change the bytes.
 */
export function buildEncryptedProjectPackage(): Promise<Uint8Array> {
  const { project } = useProjectStore.getState();
  if (!project) return Promise.reject(new Error('No project is open.'));
  const { manifest, assets } = project;
  if (latest?.manifest === manifest && latest.assets === assets) return latest.bytes;
  const build = { manifest, assets, bytes: buildPackage({ manifest, assets }) };
  latest = build;
  build.bytes.catch(() => {
    if (latest === build) latest = undefined;
  });
  return build.bytes;
}

/** Lets go of the last package, which is as large as the whole filter, once no preview runs. */
export function forgetProjectPackage(): void {
  packages = undefined;
  latest = undefined;
}

async function buildPackage({ manifest, assets }: Contents): Promise<Uint8Array> {
  const { buildKelvraPackage } = await import('./packageBuildModule');
  const { SuccessivePackages } = await import('./kelvraCodec');
  packages ??= new SuccessivePackages();
  return packages.next(buildKelvraPackage(manifest, assets));
}
