/*
 * Keeps the list of recently opened projects in stored JSON. Each change reads the list afresh and
 * writes it back whole, so no copy in memory can go stale.
 */
import { readStoredJson, writeStoredJson } from '../../ui/storedJson';

export interface RecentProjectEntry {
  readonly path: string;
  readonly name: string;
  /** Milliseconds since the epoch. */
  readonly lastOpened: number;
}

const storageKey = 'kelvra-studio-recent-projects';
const maxRecentProjects = 10;

function isEntry(value: unknown): value is RecentProjectEntry {
  // The fallback lets null or undefined be destructured and then fail the checks, not throw.
  const { path, name, lastOpened } = (value ?? {}) as Partial<RecentProjectEntry>;
  return typeof path === 'string' && typeof name === 'string' && typeof lastOpened === 'number';
}

/** Newest first. */
export function loadRecentProjects(): readonly RecentProjectEntry[] {
  const stored = readStoredJson(storageKey);
  return Array.isArray(stored) ? stored.filter(isEntry) : [];
}

const entriesExcept = (path: string) => loadRecentProjects().filter((entry) => entry.path !== path);

export function addRecentProject(path: string, name: string, time: number): void {
  // Removing the path's old entry first keeps paths unique; the cut then drops the oldest.
  const entries = [{ path, name, lastOpened: time }, ...entriesExcept(path)];
  writeStoredJson(storageKey, entries.slice(0, maxRecentProjects));
}

export function removeRecentProject(path: string): void {
  writeStoredJson(storageKey, entriesExcept(path));
}
