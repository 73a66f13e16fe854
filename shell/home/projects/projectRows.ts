import { type ContentKind, contentKindWords } from '../../../document/stack/projectContents';
import type { MenuItem } from '../../../ui/controls/menuItem';
import type { RecentProjectRow } from './recentProjectRows';

export const projectSortOptions = [
  { value: 'edited', label: 'Last edited' },
  { value: 'name', label: 'Name' },
  { value: 'size', label: 'Size' },
] as const;

export type ProjectSort = (typeof projectSortOptions)[number]['value'];

const isReady = ({ status }: RecentProjectRow) => status === 'ready';

export const isUnmeasured = ({ status }: RecentProjectRow): boolean =>
  status === 'pending' || status === 'measuring';

export function projectMatches(row: RecentProjectRow, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  return [row.name, row.path, row.facts.contents.label].some((text) =>
    text.toLowerCase().includes(wanted),
  );
}

export function holdsKind(row: RecentProjectRow, kind: ContentKind): boolean {
  return isReady(row) && row.facts.contents.kinds.includes(kind);
}

const orders: Readonly<Record<ProjectSort, (a: RecentProjectRow, b: RecentProjectRow) => number>> =
  {
    edited: (a, b) => b.lastOpened - a.lastOpened,
    name: (a, b) => a.name.localeCompare(b.name),
    // What has no size yet goes last.
    size: (a, b) =>
      Number(isReady(b)) - Number(isReady(a)) || (isReady(a) ? b.facts.bytes - a.facts.bytes : 0),
  };

export function sortProjectRows(
  rows: readonly RecentProjectRow[],
  key: ProjectSort,
): RecentProjectRow[] {
  return rows.toSorted(orders[key]);
}

/** "All", then every kind of content that a measured project holds. */
export function contentFilterChoices(rows: readonly RecentProjectRow[]) {
  const kinds = new Set(rows.filter(isReady).flatMap(({ facts }) => facts.contents.kinds));
  return [
    { value: 'all', label: 'All' },
    ...[...kinds].map((kind) => ({ value: kind, label: contentKindWords[kind] })),
  ];
}

export function projectRowMenuItems({ path }: RecentProjectRow): MenuItem[] {
  return [
    { value: 'open', label: 'Open' },
    { value: 'reveal', label: 'Reveal on disk' },
    { kind: 'separator' },
    { value: 'forget', label: 'Forget this project', tone: 'quiet' },
    { kind: 'footer', label: path },
  ];
}
