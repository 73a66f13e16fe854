import { stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { matchPackagePath } from './fileReferences';
import {
  buildMeasuredPackage,
  buildPackageSizeReport,
  type PackageSizeReport,
} from './packageSizeReport';
import { packageTotals } from './packageTotals';
import { groupSequenceFolders, type PackageReportRow } from './reportRows';

export interface PackageSize {
  readonly size: PackageSizeReport;
  /** The files of each sequence folder are one row. */
  readonly rows: readonly PackageReportRow[];
}

const emptySizeReport: PackageSizeReport = {
  files: [],
  unverifiedConversions: [],
  inflated: [],
  collisions: [],
  dropped: [],
  assetBytes: 0,
  manifestBytes: 0,
  totalBytes: 0,
  entryCount: 0,
  knownSourceBytes: 0,
};

/** A package that can't be built weighs nothing: the editor works on. */
export function measurePackage(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): PackageSize {
  try {
    const size = buildPackageSizeReport(manifest, assets);
    return { size, rows: groupSequenceFolders(size.files, manifest) };
  } catch (error) {
    console.error('[inspector] could not measure the package', error);
    return { size: emptySizeReport, rows: [] };
  }
}

/** The report's total alone, which costs one build and not one for each file. */
export function measureTotalBytes(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): number {
  try {
    return packageTotals(buildMeasuredPackage(manifest, assets)).totalBytes;
  } catch {
    return emptySizeReport.totalBytes;
  }
}

/** What the package holds for a key of the manifest's assets. */
export function sizeRowForAsset(
  { rows }: PackageSize,
  manifest: FilterManifest,
  key: string,
): PackageReportRow | undefined {
  const entry = Object.hasOwn(manifest.assets ?? {}, key) ? manifest.assets?.[key] : undefined;
  const find = (reference: string, isFolder: boolean) => {
    if (reference === '') return undefined;
    const rowOf = (match: 'exact' | 'weak') =>
      rows.find(({ paths }) =>
        paths.some((path) => matchPackagePath(reference, path, isFolder) === match),
      );
    return rowOf('exact') ?? rowOf('weak');
  };
  return (
    find(stringOr(entry?.folder), true) ??
    find(stringOr(entry?.file), false) ??
    rows.find((row) => row.key === key)
  );
}
