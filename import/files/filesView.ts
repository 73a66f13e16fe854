/*
 * Joins a package measurement with who uses each file, and narrows its rows by kind and search
 * text. One usage map feeds both the set of unused rows and the lookup of users, so the two agree
 * within a view.
 */
import { useMemo } from 'react';
import {
  type AssetUser,
  assetUsageMap,
  reportRowUsers,
  unusedReportRows,
} from '../../document/packageSize/assetUsage';
import {
  type PackageGroup,
  type PackageReportRow,
  packageGroupTotals,
} from '../../document/packageSize/reportRows';
import { useProjectStore } from '../../document/store/projectStore';
import type { Measurement } from '../../document/store/usePackageSize';

export type FileKind = PackageGroup | 'all';

export interface FileFilter {
  readonly query: string;
  readonly kind: FileKind;
}

export interface FilesView extends Measurement {
  readonly totals: ReturnType<typeof packageGroupTotals>;
  /**
   * Holds the row objects themselves, so a lookup works only with rows of the same measurement,
   * not with equal copies.
   */
  readonly unused: ReadonlySet<PackageReportRow>;
  readonly usersOf: (row: PackageReportRow) => readonly AssetUser[];
}

/** The measured files with who uses them. */
export function useFilesView(measurement: Measurement): FilesView {
  // Not part of the measurement, so a change here renews the usage even when nothing was measured
  // again.
  const faceMaskDoc = useProjectStore(({ project }) => project?.faceMaskDoc);
  return useMemo(() => {
    const { manifest, size, rows } = measurement;
    const usage = assetUsageMap(manifest, size.files, faceMaskDoc);
    return {
      ...measurement,
      totals: packageGroupTotals(rows),
      unused: new Set(unusedReportRows(rows, usage).rows),
      usersOf: (row) => reportRowUsers(row, usage),
    };
  }, [measurement, faceMaskDoc]);
}

export function filterRows(
  rows: readonly PackageReportRow[],
  { query, kind }: FileFilter,
): readonly PackageReportRow[] {
  // The query is matched as one piece: "old png" does not find old.png. A blank one becomes empty,
  // which every name contains.
  const words = query.trim().toLowerCase();
  return rows.filter(
    ({ group, name, paths }) =>
      (kind === 'all' || kind === group) &&
      [name, ...paths].some((text) => text.toLowerCase().includes(words)),
  );
}
