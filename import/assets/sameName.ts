import { fileBaseName } from '../../base/paths';
import { isSameBytes } from '../../base/sameBytes';
import { numberedPath, packageAssetPath } from '../../document/package/packagePath';
import type { ProjectAsset } from '../../document/projectRecord';

/**
 * What happens when the filter has a file of the name: something new comes in beside it, a new version
 * takes its place.
 */
export type SameName = 'keep-both' | 'replace';

/** The file whose place a new version takes. */
export function findEarlierVersion(
  fileName: string,
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  const path = `assets/${fileName}`;
  return (
    assets.find((other) => packageAssetPath(other) === path) ??
    // A game's scripts have a folder of their own.
    assets.find(({ type, name }) => type === 'script' && name === fileName)
  );
}

/** The file under a name that is free, or else the very same file that is there already. */
export function besideOthers(
  file: ProjectAsset,
  assets: readonly ProjectAsset[],
): { readonly file: ProjectAsset; readonly twin?: ProjectAsset } {
  // The frames of a clip have got a folder of their own.
  if (file.type === 'sequence') return { file };
  // Some references give no more than a name, and some systems see no difference in capitals.
  const nameIn = (path: string) => fileBaseName(path).toLowerCase();
  const taken = new Set(assets.map((other) => nameIn(packageAssetPath(other))));
  const twinAt = (path: string) =>
    assets.find(
      (other) => nameIn(packageAssetPath(other)) === nameIn(path) && isSameFile(other, file),
    );
  const isTaken = (path: string) => taken.has(nameIn(path)) && !twinAt(path);
  const wanted = packageAssetPath(file);
  const free = isTaken(wanted) ? numberedPath(wanted, isTaken) : wanted;
  const twin = twinAt(free);
  // The twin may lie in another folder, where a file of its own name is not in its way.
  const originalPath = twin ? packageAssetPath(twin) : free;
  return { file: { ...file, name: fileBaseName(originalPath), originalPath }, twin };
}

const isSameFile = (one: ProjectAsset, other: ProjectAsset) =>
  one.type === other.type &&
  one.data !== undefined &&
  other.data !== undefined &&
  isSameBytes(one.data, other.data);
