/*
 * Keeps, for each project path, what is known of the project's record in the cloud library. The
 * whole map lies as one JSON object under a single storage key. Nothing is held in memory: a read
 * parses the object again and repairs it entry by entry, and a change copies the map, alters the
 * copy and stores it whole. Status and badge fall back to a local draft for a path without an
 * entry.
 */
import { readStoredJson, writeStoredJson } from '../ui/storedJson';

const statusLabels = {
  'local-draft': 'Local Draft',
  uploaded: 'Uploaded',
  disabled: 'Disabled',
  archived: 'Archived',
} as const;

export type CloudStatus = keyof typeof statusLabels;

/** The link from a project file to its record in the author's cloud library. */
export interface LibraryCloudState {
  /** Empty while the library has no record. */
  readonly cloudFilterId: string;
  readonly filterId?: string;
  /** The library's revision. */
  readonly version?: string;
  readonly status: CloudStatus;
  readonly assetStore: null;
  /** Milliseconds since the epoch. */
  readonly uploadedAt?: number;
}

export interface CloudBadge {
  readonly label: string;
  readonly tone: 'uploaded' | 'draft';
}

type CloudStates = ReadonlyMap<string, LibraryCloudState>;

const storageKey = 'kelvra-studio-filter-cloud-state';
const newState: LibraryCloudState = { cloudFilterId: '', status: 'local-draft', assetStore: null };

export function getFilterCloudState(path: string): LibraryCloudState | undefined {
  return readStates().get(path);
}

export function getFilterCloudStatus(path: string): CloudStatus {
  return getFilterCloudState(path)?.status ?? 'local-draft';
}

export function updateFilterCloudState(
  path: string,
  changes: Partial<LibraryCloudState>,
): LibraryCloudState {
  const states = readStates();
  // Later spreads win: defaults, then the stored entry, then the changes. A key that is present
  // with the value undefined overwrites too, so leave out what has to stay.
  const state = { ...newState, ...states.get(path), ...changes };
  writeStates(new Map(states).set(path, state));
  return state;
}

export function forgetFilterCloudState(path: string): void {
  const states = new Map(readStates());
  // Storage is written only if there was an entry to remove.
  if (states.delete(path)) writeStates(states);
}

/** Lets the cloud state follow a project that is saved under a new path. */
export function renameFilterCloudState(oldPath: string, newPath: string): void {
  const states = new Map(readStates());
  const state = states.get(oldPath);
  // Without an entry under the old path, what the new path holds stays untouched.
  if (!state || oldPath === newPath) return;
  states.delete(oldPath);
  writeStates(states.set(newPath, state));
}

export function cloudStatusLabel(status: CloudStatus): string {
  return statusLabels[status];
}

export function projectCloudBadge(path: string): CloudBadge {
  const { cloudFilterId, status, version } = getFilterCloudState(path) ?? newState;
  // The id alone is not enough: after a failed upload it is kept while the status is back at
  // local-draft.
  if (!cloudFilterId || status !== 'uploaded') return { label: 'Local Draft', tone: 'draft' };
  return { label: version ? `Uploaded · rev ${version}` : 'Uploaded', tone: 'uploaded' };
}

function readStates(): CloudStates {
  const stored = readStoredJson(storageKey);
  // null passes this check, since its typeof is 'object', and becomes an empty map below.
  if (typeof stored !== 'object' || Array.isArray(stored)) return new Map();
  return new Map(Object.entries(stored ?? {}).flatMap(readState));
}

function readState([path, stored]: [string, unknown]): [string, LibraryCloudState][] {
  // The empty list makes flatMap drop a damaged entry and keep its neighbours.
  if (typeof stored !== 'object' || !stored) return [];
  const state = { ...newState, ...stored };
  // Looks at own keys only, so that a stored status like 'toString' does not count as known.
  const known = Object.hasOwn(statusLabels, state.status);
  return [[path, known ? state : { ...state, status: 'local-draft' }]];
}

function writeStates(states: CloudStates): void {
  writeStoredJson(storageKey, Object.fromEntries(states));
}
