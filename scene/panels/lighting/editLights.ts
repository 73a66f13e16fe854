import type { FilterManifest } from '../../../document/filterManifest';
import { useProjectStore } from '../../../document/store/projectStore';

/** Applies an edit to the filter as it is now, which may be newer than what was last drawn. */
export function editLights(edit: (manifest: FilterManifest) => FilterManifest): void {
  const { project, updateManifest } = useProjectStore.getState();
  if (project) updateManifest(edit(project.manifest));
}
