import { asList, asObject, nonEmptyStringOr, stringOr } from '../../../base/json';
import { deliverableNames } from '../../../bridge/deliverableNames';
import type { ExportOutputs } from '../../../bridge/hostRecords';
import type { ProjectRecord } from '../../../document/projectRecord';

/** What a store listing says of one release of a filter. */
export interface ExportMetadata {
  readonly displayName: string;
  readonly filterType: string;
  readonly description: string;
  /** Also names the export folder and its files. */
  readonly id: string;
  /** Semantic version of this release. */
  readonly version: string;
  readonly tags: readonly string[];
  readonly author: string;
  /** The oldest runtime that can run the filter. */
  readonly minSDKVersion: string;
  /** ISO 8601. */
  readonly created: string;
}

export const defaultExportOutputs: ExportOutputs = {
  metadata: true,
  mp4: true,
  webp: true,
  gif: true,
  png: true,
};

/** Turns any text into an id; one without letters, digits, "_" and "-" gives none. */
export function exportSlug(text: string): string {
  return text
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9_-]+/g, '_')
    .replace(/^_+|_+$/g, '');
}

/** The folder and the files of an export. */
export function exportFileNames(id: string, sourceVideoName?: string) {
  const folder = exportSlug(id);
  const { filter, ...names } = deliverableNames(folder, sourceVideoName);
  return { folder, package: filter, ...names };
}

/** The project's own distribution record comes before what its manifest says elsewhere. */
export function exportMetadataDefaults({ manifest, name, created }: ProjectRecord): ExportMetadata {
  const stored = asObject(manifest.metadata?.studioDistribution);
  const type = manifest.type || 'effect';
  const tags = asList(stored.tags).filter((tag) => typeof tag === 'string');
  const first = (...values: unknown[]) =>
    values.reduce<string>((found, value) => found || stringOr(value), '');
  return {
    displayName: first(stored.displayName, manifest.displayName, name),
    filterType: first(stored.filterType, type),
    description: stringOr(stored.description, stringOr(manifest.description)),
    id: exportSlug(first(stored.id, manifest.name, name)) || 'untitled_filter',
    version: nonEmptyStringOr(stored.version, '1.0.0'),
    tags: tags.length > 0 ? tags : [type],
    author: first(stored.author, manifest.author, 'Kelvra Team'),
    minSDKVersion: nonEmptyStringOr(stored.minSDKVersion, '3.0.0'),
    created: nonEmptyStringOr(stored.created, new Date(created).toISOString()),
  };
}

const semanticVersion = /^\d+\.\d+\.\d+(?:[-+][0-9A-Za-z.-]+)?$/;

const metadataRules: readonly (readonly [string, (metadata: ExportMetadata) => boolean])[] = [
  ['Display name is required.', ({ displayName }) => displayName.trim() !== ''],
  ['ID must contain at least one letter or number.', ({ id }) => /[a-z0-9]/.test(exportSlug(id))],
  ['ID must start with a letter or number.', ({ id }) => !/^[_-]+[a-z0-9]/.test(exportSlug(id))],
  [
    'Version must use semantic versioning, for example 2.0.0.',
    ({ version }) => semanticVersion.test(version.trim()),
  ],
  [
    'Minimum SDK version must look like 3.0.0.',
    ({ minSDKVersion }) => semanticVersion.test(minSDKVersion.trim()),
  ],
  ['Author is required.', ({ author }) => author.trim() !== ''],
  ['Filter type is required.', ({ filterType }) => filterType.trim() !== ''],
  ['Created must be a valid ISO date.', ({ created }) => !Number.isNaN(Date.parse(created))],
];

/** What keeps the metadata from being exported; empty when nothing does. */
export function validateExportMetadata(metadata: ExportMetadata): string[] {
  return metadataRules.filter(([, holds]) => !holds(metadata)).map(([message]) => message);
}

export function exportMetadataJson(metadata: ExportMetadata): string {
  const { displayName, filterType, description, id, version } = metadata;
  const { tags, author, minSDKVersion, created } = metadata;
  const record: ExportMetadata = {
    displayName: displayName.trim(),
    filterType: filterType.trim(),
    description: description.trim(),
    id: exportSlug(id),
    version: version.trim(),
    tags: tags.map((tag) => tag.trim()).filter(Boolean),
    author: author.trim(),
    minSDKVersion: minSDKVersion.trim(),
    created,
  };
  return JSON.stringify(record, null, 4);
}

const dateFormat: Intl.DateTimeFormatOptions = {
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
};

/** A stored date as the author reads it; a text that is no date stays as it is. */
export function formatExportDate(text: string): string {
  const time = Date.parse(text);
  return Number.isNaN(time) ? text : new Date(time).toLocaleString(undefined, dateFormat);
}
