/*
 * Puts a project into the shared store for tests and reads its manifest back, throwing when none
 * is open. The manifest is fetched at each call, so it includes the edits made since opening.
 */
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { useProjectStore } from './projectStore';

/** Opens a project with nothing to undo. */
export function openTestProject(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[] = [],
): void {
  const about = { version: '1.0', name: 'Test', created: Date.now(), modified: 0 } as const;
  useProjectStore.getState().loadProject({ ...about, manifest, assets });
}

export function openManifest(): FilterManifest {
  const { project } = useProjectStore.getState();
  if (!project) throw new Error('No project is open.');
  return project.manifest;
}
