import { asList, asObject, stringOr } from '../../base/json';
import { fileBaseName, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { foldersOf } from '../package/packagePath';
import type { FileReference } from '../package/referencedFiles';
import { manifestFileReferences, matchPackagePath } from './fileReferences';
import type { PackageFileRow } from './packageSizeReport';
import { type PackageReportRow, packedBytesOf } from './reportRows';

/** Whether and where the filter uses a file of the package. */
export interface AssetUsage {
  readonly assetId: string;
  readonly used: boolean;
  readonly usedBy: readonly AssetUser[];
}

export interface AssetUser {
  /** The reference as the filter writes it. */
  readonly ref: string;
  readonly label: string;
  /** Only the file name agrees, so a second file of that name would make it ambiguous. */
  readonly weak: boolean;
}

export type AssetUsageMap = ReadonlyMap<string, AssetUsage>;

/** The layers of the face mask count as well: they are built into its texture anew. */
export function assetUsageMap(
  manifest: FilterManifest,
  files: readonly PackageFileRow[],
  faceMaskDoc?: unknown,
): AssetUsageMap {
  const layers = asList(asObject(faceMaskDoc).layers).map(asObject);
  const lowest = layers.map(({ textureFile }) => ({
    ref: stringOr(textureFile),
    label: 'Face mask · base texture',
  }));
  const usersOf = findUsers([
    ...manifestFileReferences(manifest),
    ...lowest.filter(({ ref }) => ref !== ''),
  ]);
  const artwork = new Set(layers.map((layer) => layer.assetId));
  const placed = { label: 'Face mask · artwork', weak: false };
  return new Map(
    files.map(({ assetId, paths }) => {
      const onMask = artwork.has(assetId) ? [{ ref: assetId, ...placed }] : [];
      const usedBy = distinctUsers([...paths.flatMap(usersOf), ...onMask]);
      return [assetId, { assetId, used: usedBy.length > 0, usedBy }];
    }),
  );
}

/** A file that the map doesn't know counts as used: nobody should delete it on a guess. */
export function isReportRowUsed({ files }: PackageReportRow, usage: AssetUsageMap): boolean {
  return files.some(({ assetId }) => usage.get(assetId)?.used ?? true);
}

export function reportRowUsers({ files }: PackageReportRow, usage: AssetUsageMap): AssetUser[] {
  return distinctUsers(files.flatMap(({ assetId }) => usage.get(assetId)?.usedBy ?? []));
}

export function unusedReportRows(
  rows: readonly PackageReportRow[],
  usage: AssetUsageMap,
): { readonly rows: readonly PackageReportRow[]; readonly bytes: number } {
  const unused = rows.filter((row) => !isReportRowUsed(row, usage));
  return { rows: unused, bytes: packedBytesOf(unused) };
}

function distinctUsers(users: readonly AssetUser[]): AssetUser[] {
  const distinct = new Map<string, AssetUser>();
  for (const user of users) {
    const key = JSON.stringify([user.ref, user.label]);
    if (!distinct.has(key)) distinct.set(key, user);
  }
  return [...distinct.values()];
}

/** Looks references up by folder and file name, which spares long sequences all the others. */
function findUsers(references: readonly FileReference[]): (path: string) => AssetUser[] {
  const candidates = new Map<string, number[]>();
  references.forEach(({ ref, folder }, place) => {
    const inAssets = `${withoutAssetsFolder(ref).replace(/\/+$/, '')}/`;
    for (const key of folder ? [inAssets, `assets/${inAssets}`] : [fileBaseName(ref)]) {
      const places = candidates.get(key);
      if (places) places.push(place);
      else candidates.set(key, [place]);
    }
  });
  return (path) =>
    [...foldersOf(path), fileBaseName(path)]
      .flatMap((key) => candidates.get(key) ?? [])
      .sort((a, b) => a - b)
      .flatMap((place) => {
        const { ref, label, folder } = references[place]!;
        const match = matchPackagePath(ref, path, folder);
        return match ? [{ ref, label, weak: match === 'weak' }] : [];
      });
}
