import { withoutAssetsFolder } from '../../base/paths';
import { isSameBytes } from '../../base/sameBytes';
import {
  frameFileName,
  numberedPath,
  packageAssetPath,
  sequenceFolderPath,
} from '../package/packagePath';
import type { ProjectAsset } from '../projectRecord';

/** Where an asset's bytes go in the project file; for a sequence, the folder of its frames. */
export function projectAssetStoragePath(asset: ProjectAsset): string {
  return asset.type === 'sequence'
    ? sequenceFolderPath(asset)
    : `assets/${withoutAssetsFolder(packageAssetPath(asset))}`;
}

export interface StoredAsset {
  readonly asset: ProjectAsset;
  readonly storagePath: string;
  readonly framePaths?: readonly string[];
}

export interface StoragePlan {
  readonly stored: readonly StoredAsset[];
  readonly files: ReadonlyMap<string, Uint8Array>;
}

/**
 * Gives every asset its place. Two assets may claim one path, since a package keeps only the later;
 * a project file must lose neither, so the later one moves aside unless its bytes are the same.
 */
export function planStorage(assets: readonly ProjectAsset[]): StoragePlan {
  const files = new Map<string, Uint8Array>();
  const stored = assets.map((asset): StoredAsset => {
    const wanted = projectAssetStoragePath(asset);
    const isTaken = (path: string) => !isFree(files, filesOf(asset, path));
    const storagePath = isTaken(wanted) ? numberedPath(wanted, isTaken) : wanted;
    const own = filesOf(asset, storagePath);
    for (const [path, bytes] of own) files.set(path, bytes);
    return hasFrames(asset)
      ? { asset, storagePath, framePaths: own.map(([path]) => path) }
      : { asset, storagePath };
  });
  return { stored, files };
}

function hasFrames(asset: ProjectAsset): boolean {
  return asset.type === 'sequence' && Boolean(asset.frames?.length);
}

function filesOf(asset: ProjectAsset, storagePath: string): [path: string, bytes: Uint8Array][] {
  if (hasFrames(asset)) {
    return asset.frames!.map((frame, i) => [`${storagePath}/${frameFileName(i + 1)}`, frame]);
  }
  return asset.data ? [[storagePath, asset.data]] : [];
}

function isFree(files: ReadonlyMap<string, Uint8Array>, own: readonly [string, Uint8Array][]) {
  return own.every(([path, bytes]) => {
    const other = files.get(path);
    return other === undefined || isSameBytes(other, bytes);
  });
}
