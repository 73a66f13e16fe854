import type { ProjectRecord } from '../document/projectRecord';

/** What the assistant keeps for a project is stored under this; it survives saving and opening. */
export function projectKey(project: ProjectRecord | null): string | undefined {
  return project ? project.id || project.name || '__untitled__' : undefined;
}
