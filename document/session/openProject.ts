import { create } from 'zustand';
import type { ProjectRecord } from '../projectRecord';
import { useProjectStore } from '../store/projectStore';

interface SessionState {
  /** The file that the open project was last read from or written to. */
  readonly currentPath: string | null;
}

export const useSessionStore = create<SessionState>()(() => ({ currentPath: null }));

export const currentPath = () => useSessionStore.getState().currentPath;
export const setCurrentPath = (path: string | null) =>
  useSessionStore.setState({ currentPath: path });

/** Names one opening of a project: the same file opened again is another one. */
export function openingOf(project: ProjectRecord | null): string | null {
  return project && `${project.id} ${project.created}`;
}

/** Ends work on a project that was replaced under way. */
export const otherProjectOpen = 'Another project is open by now.';

export const currentOpening = () => openingOf(useProjectStore.getState().project);

/** Calls back whenever another project opens, or the open one closes, until the returned function is called. */
export const onOtherOpening = (react: (project: ProjectRecord | null) => void): (() => void) =>
  useProjectStore.subscribe(({ project }, before) => {
    if (openingOf(project) !== openingOf(before.project)) react(project);
  });

// Whoever replaces the project, it must never inherit the file of the one before.
onOtherOpening(() => setCurrentPath(null));

let lastOpenedAt = 0;

/** The time for `created`: no two openings share one, however quickly they follow. */
export function openingTime(): number {
  lastOpenedAt = Math.max(Date.now(), lastOpenedAt + 1);
  return lastOpenedAt;
}
