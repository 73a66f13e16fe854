/*
 * Turns the files of a size report into the rows that are shown, and sums those rows by group.
 * Files whose paths all lie in one declared sequence folder merge into a single row; the others
 * become a row each. Every row keeps its source files, so that usage can still be looked up by
 * asset id.
 */
import { withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { sequenceFolderPrefixes } from '../package/referencedFiles';
import type { ProjectAssetType } from '../projectRecord';
import type { PackageFileRow } from './packageSizeReport';

export const packageGroups = [
  { id: 'models', title: 'Models' },
  { id: 'images', title: 'Images' },
  { id: 'videos', title: 'Videos' },
  { id: 'audio', title: 'Audio' },
  { id: 'fonts', title: 'Fonts' },
  { id: 'luts', title: 'LUTs' },
  { id: 'shaders', title: 'Shaders' },
  { id: 'scripts', title: 'Scripts' },
  { id: 'environments', title: 'Environments' },
] as const;

export type PackageGroup = (typeof packageGroups)[number]['id'];

/** One asset, or the assets of one sequence folder. */
export interface PackageReportRow extends Omit<PackageFileRow, 'assetId'> {
  /** The asset id, or "folder:" and the folder's name. */
  readonly key: string;
  readonly group: PackageGroup;
  readonly files: readonly PackageFileRow[];
  readonly sequenceFolder?: string;
}

const groupOfType: Readonly<Record<ProjectAssetType, PackageGroup>> = {
  model: 'models',
  sequence: 'videos',
  audio: 'audio',
  font: 'fonts',
  lut: 'luts',
  shader: 'shaders',
  script: 'scripts',
  environment: 'environments',
  image: 'images',
  texture: 'images',
};

export function groupOfAssetType(type: ProjectAssetType): PackageGroup {
  // The fallback catches a type that is outside the declared union at run time.
  return groupOfType[type] ?? 'images';
}

/** The report's files with those of each sequence folder taken together. */
export function groupSequenceFolders(
  files: readonly PackageFileRow[],
  manifest: FilterManifest,
): PackageReportRow[] {
  const prefixes = [...sequenceFolderPrefixes(manifest)];
  // The key is a folder's name or the file object itself, so a file outside the folders can't fall
  // in with another, even under an equal id. The map keeps insertion order: a folder's row stands
  // where its first file stood.
  const members = new Map<string | PackageFileRow, PackageFileRow[]>();
  for (const file of files) {
    const owner = folderOf(file, prefixes) ?? file;
    const others = members.get(owner);
    if (others) others.push(file);
    else members.set(owner, [file]);
  }
  return [...members].map(([owner, rows]) =>
    typeof owner === 'string' ? folderRow(owner, rows) : fileRow(owner),
  );
}

/** The declared sequence folder that holds all of the file's paths. */
function folderOf({ paths }: PackageFileRow, prefixes: readonly string[]): string | undefined {
  // `every` is true for an empty list, so without this check a dropped asset would land in the
  // first sequence folder.
  if (paths.length === 0) return undefined;
  const prefix = prefixes.find((start) => paths.every((path) => path.startsWith(start)));
  // A prefix such as "assets/clip/" becomes "clip", the name used for the row and its key.
  return prefix && withoutAssetsFolder(prefix).replace(/\/+$/, '');
}

function fileRow(file: PackageFileRow): PackageReportRow {
  const { assetId, ...values } = file;
  return { ...values, key: assetId, group: groupOfAssetType(file.type), files: [file] };
}

function folderRow(folder: string, files: readonly PackageFileRow[]): PackageReportRow {
  // The first file supplies the remaining values. A folder with a single file thus keeps that
  // file's source size, delta and conversion.
  const row: PackageReportRow = {
    ...fileRow(files[0]!),
    key: `folder:${folder}`,
    name: folder,
    type: 'sequence',
    group: 'videos',
    sequenceFolder: folder,
  };
  if (files.length === 1) return row;
  const paths = files.flatMap((file) => file.paths);
  // Several files have no common source size, so source and delta are null and the row can't count
  // as inflated. It counts as dropped only if all its files are.
  return {
    ...row,
    files,
    paths,
    entryCount: paths.length,
    packedBytes: packedBytesOf(files),
    sourceBytes: null,
    deltaBytes: null,
    inflated: false,
    dropped: files.every(({ dropped }) => dropped),
  };
}

export function packageGroupTotals(
  rows: readonly PackageReportRow[],
): { readonly group: PackageGroup; readonly bytes: number; readonly count: number }[] {
  // Walking the list of groups fixes the order of the result; groups without rows are left out.
  return packageGroups
    .map(({ id }) => {
      const members = rows.filter(({ group }) => group === id);
      return { group: id, bytes: packedBytesOf(members), count: members.length };
    })
    .filter(({ count }) => count > 0);
}

export function packedBytesOf(rows: readonly { readonly packedBytes: number }[]): number {
  return rows.reduce((total, { packedBytes }) => total + packedBytes, 0);
}
