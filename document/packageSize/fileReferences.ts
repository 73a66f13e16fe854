import { stringOr } from '../../base/json';
import { fileBaseName, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { type FileReference, namedFiles } from '../package/referencedFiles';

/** Every file and folder of frames that the manifest names. */
export function manifestFileReferences(manifest: FilterManifest): FileReference[] {
  const entries = listAssetEntries(manifest);
  const references = [
    ...entries.map(([key, { file, type }]) => ({
      ref: stringOr(file),
      label: `${key} · ${stringOr(type)}`,
    })),
    ...entries.map(([key, { folder }]) => ({
      ref: stringOr(folder),
      label: `${key} · sequence`,
      folder: true,
    })),
  ].filter(({ ref }) => ref.trim() !== '');
  return [...references, ...namedFiles(manifest)];
}

/** A weak match agrees in the file name alone: the engine then searches the package for it. */
export function matchPackagePath(
  reference: string,
  path: string,
  isFolder = false,
): 'exact' | 'weak' | undefined {
  if (isFolder) {
    const folder = withoutAssetsFolder(reference).replace(/\/+$/, '');
    if (folder === '' || folder === 'assets') return undefined;
    const isInside = path.startsWith(`assets/${folder}/`) || path.startsWith(`${folder}/`);
    return isInside ? 'exact' : undefined;
  }
  if (reference === path || `assets/${reference}` === path) return 'exact';
  const name = fileBaseName(reference);
  return name !== '' && name === fileBaseName(path) ? 'weak' : undefined;
}
