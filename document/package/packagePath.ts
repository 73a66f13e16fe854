import { withoutAssetsFolder } from '../../base/paths';
import type { ProjectAsset } from '../projectRecord';

type NamedFile = Pick<ProjectAsset, 'name' | 'originalPath'>;

/** Where an asset's file lies in the package. */
export function packageAssetPath(asset: NamedFile): string {
  return asset.originalPath || `assets/${asset.name}`;
}

/** The folder of a sequence's frames, without a slash at its end. */
export function sequenceFolderPath(asset: NamedFile): string {
  return `assets/${withoutAssetsFolder(asset.originalPath ?? '') || asset.name}`;
}

/** "frame000001.png" for the first frame. */
export function frameFileName(frameNumber: number): string {
  return `frame${String(frameNumber).padStart(6, '0')}.png`;
}

/** The folders that hold a path, the outermost first: "assets/", "assets/rain/". */
export function* foldersOf(path: string): Generator<string> {
  for (let slash = path.indexOf('/'); slash >= 0; slash = path.indexOf('/', slash + 1)) {
    yield path.slice(0, slash + 1);
  }
}

/** "assets/a.png" becomes "assets/a_2.png", or the first free one after it. */
export function numberedPath(path: string, isTaken: (path: string) => boolean): string {
  const [, start, extension = ''] = /^(.*?)(\.[^./]*)?$/.exec(path) ?? [];
  let number = 2;
  while (isTaken(`${start}_${number}${extension}`)) number += 1;
  return `${start}_${number}${extension}`;
}

/** The path itself, or one that can't leave the folder a package is unpacked into. */
export function safePackagePath(path: string): string {
  return path.replace(/^([/\\]|[a-z]:)+/i, '').replace(/(?<![^/\\])\.\.(?![^/\\])/g, '_');
}
