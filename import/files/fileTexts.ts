/*
 * Builds the wording that the files panel shows: titles, summaries, notes on actions and the
 * question before a deletion. The functions are pure and work from a report row, with the asset or
 * the users where needed. Throughout, a defined sequence folder is what marks a row as a clip.
 */
import { pluralize } from '../../base/pluralize';
import type { AssetUser } from '../../document/packageSize/assetUsage';
import { formatBytes } from '../../document/packageSize/formatBytes';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import type { ProjectAsset, ProjectAssetType } from '../../document/projectRecord';

/**
 * The record type demands a label for each asset type, so a new type does not compile without one.
 */
export const fileTypeLabels: Readonly<Record<ProjectAssetType, string>> = {
  model: 'Model',
  image: 'Image',
  texture: 'Texture',
  font: 'Font',
  sequence: 'Sequence',
  lut: 'LUT',
  audio: 'Audio',
  script: 'Script',
  shader: 'Shader',
  environment: 'Environment',
};

/** Why an action can't be had, shown under its button. */
export const filesUnavailableNotes = {
  rename:
    'Rename is currently available for shader files. Other asset names are runtime keys and need a type-specific migration.',
  show: 'Studio keeps asset bytes in memory, not on disk — there is no file to show once a package is open.',
  reconvert:
    'Only the result of a conversion is kept. Import the original again to convert it anew.',
  stop: 'Conversions cannot be interrupted yet.',
} as const;

/** A clip gets a folder of its own, and other files have theirs from elsewhere. */
export function replaceNote({ name, type, sequenceFolder, paths }: PackageReportRow): string {
  // A script qualifies wherever it lies, another file only directly under assets: assets/hat.glb
  // does, shaders/glow.frag does not.
  return sequenceFolder === undefined && (type === 'script' || paths[0] === `assets/${name}`)
    ? 'Import a file of the same name instead: it takes the place of this one.'
    : 'Import the new one, choose it wherever this one is used, then delete this one.';
}

export function fileTitle({ name, sequenceFolder, entryCount }: PackageReportRow): string {
  return sequenceFolder === undefined ? name : `${name} (${entryCount} frames)`;
}

export function usedBySummary([first, ...others]: readonly AssetUser[]): string {
  // An empty list leaves the first user undefined. With three users the text is the label of the
  // first and "+2 more".
  if (!first) return 'Nothing points at this';
  return others.length === 0 ? first.label : `${first.label} +${others.length} more`;
}

/** What the file is, in one line. */
export function fileSummaryLine(row: PackageReportRow, asset: ProjectAsset | undefined): string {
  const { type, sequenceFolder, entryCount, conversion, packedBytes } = row;
  const { width, height } = asset?.metadata ?? {};
  // Parts that don't apply come out as false, undefined or 0 and are filtered away before joining.
  // A clip of two frames at 12 fps made from cat.gif reads "Sequence · 2 frames · 12 fps · from
  // cat.gif" and then its packed size.
  return [
    fileTypeLabels[type],
    (sequenceFolder !== undefined || entryCount > 1) && `${entryCount} frames`,
    width && height && `${width}×${height}`,
    asset?.fps && `${asset.fps} fps`,
    conversion?.kind === 'expanded' && `from ${conversion.originalName}`,
    conversion?.kind === 'transcoded' && `converted from ${conversion.originalFormat}`,
    formatBytes(packedBytes),
  ]
    .filter(Boolean)
    .join(' · ');
}

export function placeInPackage({ sequenceFolder, entryCount, paths }: PackageReportRow): string {
  // A clip is named by its folder and count, any other row by its first path alone, with a dash if
  // it has none.
  return sequenceFolder === undefined
    ? (paths[0] ?? '—')
    : `assets/${sequenceFolder}/ · ${entryCount} frames`;
}

export function deleteQuestion(row: PackageReportRow, users: readonly AssetUser[]): string {
  // Only an unused file has its saving named; for a used one the warning takes that place.
  if (users.length === 0) {
    return `Delete ${row.name}? It saves ${formatBytes(row.packedBytes)} from the package.`;
  }
  const labels = users.map(({ label }) => label).join(', ');
  return [
    `${row.name} is used by ${pluralize(users.length, 'thing')}: ${labels}.`,
    'Deleting it will leave those pointing at a file that is not there.',
    'Delete anyway?',
  ].join('\n\n');
}
