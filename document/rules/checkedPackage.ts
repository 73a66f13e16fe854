import type { ExportValidationResult } from '../exportIssue';
import type { FilterManifest } from '../filterManifest';
import { buildKelvraPackage } from '../package/buildPackage';
import type { PackageContents } from '../packageContents';
import type { ProjectAsset } from '../projectRecord';
import { validateExport } from './validateExport';

export interface CheckedPackage extends ExportValidationResult {
  readonly contents: PackageContents;
  /** What to tell the author of a filter that must not ship. */
  readonly refusal?: string;
}

/** What the project would ship, with what the export rules say of it: the same on every road out. */
export function buildCheckedPackage(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): CheckedPackage {
  const contents = buildKelvraPackage(manifest, assets);
  const findings = validateExport(contents.manifest, contents.assets.keys());
  const [first, ...others] = findings.blockers;
  const more = others.length > 0 ? ` (and ${others.length} more)` : '';
  return { ...findings, contents, ...(first && { refusal: first.message + more }) };
}
