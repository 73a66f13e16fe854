/*
 * Measures the package a filter would export to and finds the row that belongs to one asset. The
 * hook shows the last measurement while the manifest is being edited and takes a new one after a
 * pause, but measures at once when the files change. The components that use it share the latest
 * result through a module variable. A failed measurement is logged and shown as an empty report.
 */
import { useEffect, useState } from 'react';
import { stringOr } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import type { ProjectAsset } from '../document/projectRecord';
import { matchPackagePath } from '../document/views/packageSize/fileReferences';
import {
  buildPackageSizeReport,
  type PackageSizeReport,
} from '../document/views/packageSize/packageSizeReport';
import {
  groupSequenceFolders,
  type PackageReportRow,
} from '../document/views/packageSize/reportRows';

export interface PackageSize {
  readonly size: PackageSizeReport;
  /** The files of each sequence folder are one row. */
  readonly rows: readonly PackageReportRow[];
}

export interface Measurement extends PackageSize {
  /**
   * This manifest and the assets below are the inputs the numbers were taken from; comparing them
   * by identity tells whether the measurement is still current.
   */
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
}

export const emptySizeReport: PackageSizeReport = {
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

/** Measuring builds the package, which no step of a drag should pay for. */
const quietMs = 250;

/** Shared, so that going from layer to layer measures nothing anew. */
let latest: Measurement | undefined;

/** What the package weighs: as it was when the edits last paused, but with the files of now. */
export function usePackageSize(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): Measurement {
  // Measures during the first render, unless `latest` already fits these inputs.
  const [measured, setShown] = useState(() => measure(manifest, assets));
  // Changed files are measured right away, so no row stands for a file that is gone. A change to
  // the manifest alone keeps the old numbers for now.
  const shown = hasSameFiles(measured.assets, assets) ? measured : measure(manifest, assets);
  // Setting state while rendering makes React render again at once. By then the stored assets are
  // the current ones, so this doesn't loop.
  if (shown !== measured) setShown(shown);
  const isCurrent = shown.manifest === manifest && shown.assets === assets;
  useEffect(() => {
    if (isCurrent) return;
    // Each further edit clears the timer and starts it again: edits 100 ms apart measure nothing
    // until 250 ms after the last.
    const timer = setTimeout(() => setShown(measure(manifest, assets)), quietMs);
    return () => clearTimeout(timer);
  }, [manifest, assets, isCurrent]);
  return shown;
}

/**
 * Compares id, name and the identity of the data, in order. A new array holding the same files
 * counts as unchanged here and is left to the timer.
 */
function hasSameFiles(before: readonly ProjectAsset[], now: readonly ProjectAsset[]): boolean {
  if (before === now) return true;
  return (
    before.length === now.length &&
    before.every(({ id, name, data }, index) => {
      const asset = now[index];
      return id === asset?.id && name === asset.name && data === asset.data;
    })
  );
}

function measure(manifest: FilterManifest, assets: readonly ProjectAsset[]): Measurement {
  // Remembers one measurement only, and only for the very same manifest and assets objects.
  if (latest?.manifest === manifest && latest.assets === assets) return latest;
  latest = { manifest, assets, ...measurePackage(manifest, assets) };
  return latest;
}

function measurePackage(manifest: FilterManifest, assets: readonly ProjectAsset[]): PackageSize {
  // A failure must not take the inspector down. `measure` remembers the empty result too, so it
  // isn't tried again until the manifest or the assets change.
  try {
    const size = buildPackageSizeReport(manifest, assets);
    return { size, rows: groupSequenceFolders(size.files, manifest) };
  } catch (error) {
    console.error('[inspector] could not measure the package', error);
    return { size: emptySizeReport, rows: [] };
  }
}

/** What the package holds for a key of the manifest's assets. */
export function sizeRowForAsset(
  { rows }: PackageSize,
  manifest: FilterManifest,
  key: string,
): PackageReportRow | undefined {
  // The own-key check keeps a key such as `toString` from finding an inherited member.
  const entry = Object.hasOwn(manifest.assets ?? {}, key) ? manifest.assets?.[key] : undefined;
  const find = (reference: string, isFolder: boolean) => {
    if (reference === '') return undefined;
    const rowOf = (match: 'exact' | 'weak') =>
      rows.find(({ paths }) =>
        paths.some((path) => matchPackagePath(reference, path, isFolder) === match),
      );
    // All rows are searched for an exact match before a weak one may count, so an earlier weak
    // match can't win over a later exact one.
    return rowOf('exact') ?? rowOf('weak');
  };
  // The folder comes first, as a sequence is one row for many files, then the single file, and
  // last the row that carries the key itself.
  return (
    find(stringOr(entry?.folder), true) ??
    find(stringOr(entry?.file), false) ??
    rows.find((row) => row.key === key)
  );
}
