import { useEffect, useState } from 'react';
import { createStore, useStore } from 'zustand';
import { fileFailure } from '../../../base/fileFailure';
import {
  loadRecentProjects,
  type RecentProjectEntry,
  removeRecentProject,
} from '../../recents/recentProjects';
import { shortenPath } from '../../recents/shortenPath';
import type { ProjectFacts } from './projectFacts';
import { pendingProjectFacts, unmeasuredFacts } from './unknownFacts';

/** A recent project with what is known about it so far. */
export interface RecentProjectRow extends RecentProjectEntry {
  readonly shortPath: string;
  readonly status: 'pending' | 'measuring' | 'ready' | 'error';
  readonly facts: ProjectFacts;
  /** Why it could not be measured. */
  readonly error?: string;
}

interface RecentProjects {
  readonly rows: readonly RecentProjectRow[];
  forget(path: string): void;
}

/** Measuring takes all that packages are built and checked with; the screen shows without it. */
async function measureProjectFile(path: string): Promise<ProjectFacts> {
  return (await import('./measureProjectFile')).measureProjectFile(path);
}

/** A project that is saved again counts as another one. */
export function measureCacheKey({ path, lastOpened }: RecentProjectEntry): string {
  return `${lastOpened} ${path}`;
}

/**
 * The recent projects, which are measured one after another while the list is open: each measurement
 * holds a whole project in memory.
 */
export function createRecentProjects(measure = measureProjectFile) {
  const measured = new Map<string, ProjectFacts>();
  let isOpen = false;
  let isMeasuring = false;

  const buildRow = (entry: RecentProjectEntry): RecentProjectRow => {
    const facts = measured.get(measureCacheKey(entry));
    return {
      ...entry,
      shortPath: shortenPath(entry.path),
      status: facts ? 'ready' : 'pending',
      facts: facts ?? pendingProjectFacts(),
    };
  };

  const store = createStore<RecentProjects>()((set) => ({
    rows: loadRecentProjects().map(buildRow),
    forget: (path) => {
      removeRecentProject(path);
      set({ rows: loadRecentProjects().map(buildRow) });
      void measurePending();
    },
  }));

  const updateRow = (path: string, changes: Partial<RecentProjectRow>) => {
    store.setState(({ rows }) => ({
      rows: rows.map((row) => (row.path === path ? { ...row, ...changes } : row)),
    }));
  };

  const measureRow = async (row: RecentProjectRow) => {
    updateRow(row.path, { status: 'measuring' });
    try {
      const facts = await measure(row.path);
      measured.set(measureCacheKey(row), facts);
      updateRow(row.path, { status: 'ready', facts });
    } catch (thrown) {
      const error = fileFailure(thrown);
      updateRow(row.path, { status: 'error', facts: unmeasuredFacts(error), error });
    }
  };

  const nextPending = () => store.getState().rows.find(({ status }) => status === 'pending');

  const measurePending = async () => {
    if (isMeasuring) return;
    isMeasuring = true;
    for (let row = nextPending(); isOpen && row; row = nextPending()) await measureRow(row);
    isMeasuring = false;
  };

  /** Measures until the returned function is called. */
  const open = () => {
    isOpen = true;
    void measurePending();
    return () => {
      isOpen = false;
    };
  };

  return { ...store, open };
}

/** The recent projects for as long as the home screen shows. */
export function useRecentProjectRows(): RecentProjects {
  const [projects] = useState(() => createRecentProjects());
  useEffect(() => projects.open(), [projects]);
  return useStore(projects);
}
