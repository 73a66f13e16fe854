import { withoutAssetsFolder } from '../../../base/paths';
import { findReferencedFile } from '../../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectAssetType } from '../../../document/projectRecord';

export function assetsOfType(
  assets: readonly ProjectAsset[],
  ...types: readonly ProjectAssetType[]
): ProjectAsset[] {
  return assets.filter(({ type }) => types.includes(type));
}

/** How a mask or a backdrop names a picture: a clip by its folder, all else by its path. */
export function packageReference({ type, originalPath, name }: ProjectAsset): string {
  if (type !== 'sequence') return originalPath || name;
  return originalPath ? withoutAssetsFolder(originalPath) : name.replace(/\s*\([^()]*\)\s*$/, '');
}

interface PictureOptions {
  /** The choice of no picture. */
  readonly none: string;
  readonly assets: readonly ProjectAsset[];
  readonly stored: string;
}

/** For a drop-down of pictures. What is stored may name its file in another way, or a lost one. */
export function pictureOptions({ none, assets, stored }: PictureOptions) {
  const chosen = stored ? findReferencedFile(assets, stored) : undefined;
  return {
    value: chosen ? packageReference(chosen) : stored,
    options: [
      { value: '', label: none },
      ...assets.map((asset) => ({ value: packageReference(asset), label: asset.name })),
      ...(stored && !chosen ? [{ value: stored, label: stored, note: 'missing' }] : []),
    ],
  };
}
