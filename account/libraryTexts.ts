/*
 * Turns the fields of a library filter into the short texts, tones and counts shown for it. Absent
 * or unreadable values end in a dash, a zero or a muted label, so callers need no checks of their
 * own.
 */
import { formatRelativeTime } from '../ui/relativeTime';
import type { LibraryFilter } from './studioFilters';

export type LibraryTone = 'good' | 'muted';

export const libraryToneColours: Readonly<Record<LibraryTone, string>> = {
  good: 'var(--good)',
  muted: 'var(--dim)',
};

const kibibyte = 1024;
const mebibyte = kibibyte * kibibyte;

export function formatLibrarySize(bytes: number | undefined): string {
  if (!bytes || !(bytes > 0)) return '—';
  // Below one mebibyte the size is in whole KB and at least 1: 100 bytes round to 0 but show as 1
  // KB.
  if (bytes < mebibyte) return `${Math.max(1, Math.round(bytes / kibibyte))} KB`;
  return `${(bytes / mebibyte).toFixed(1)} MB`;
}

const storeStatuses: Readonly<Partial<Record<string, { label: string; tone: LibraryTone }>>> = {
  published: { label: 'Published', tone: 'good' },
  unpublished: { label: 'Unpublished', tone: 'muted' },
};

export function assetStoreStatusLabel({
  assetStoreStatus,
}: Pick<LibraryFilter, 'assetStoreStatus'>) {
  // Case and separators do not matter: 'UN_PUBLISHED' becomes 'unpublished'.
  const word = String(assetStoreStatus ?? '')
    .toLowerCase()
    .replace(/[_-]/g, '');
  const known = Object.hasOwn(storeStatuses, word) ? storeStatuses[word] : undefined;
  return known ?? { label: 'Uploaded', tone: 'muted' as const };
}

export function revisionCount({ version, versions }: LibraryFilter): number {
  // An empty list counts as 0 even beside a version; the version is consulted only without a list.
  return versions?.length ?? (version ? 1 : 0);
}

export function formatUpdated({ updatedAt }: LibraryFilter, now: number): string {
  const time = Date.parse(updatedAt ?? '');
  return Number.isNaN(time) ? '—' : formatRelativeTime(time, now);
}
