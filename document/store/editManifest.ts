import { isSameJson } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { useProjectStore } from './projectStore';

/** Takes a manifest and gives its edited copy; one that says the same is no edit. */
export type ManifestEdit = (manifest: FilterManifest) => FilterManifest;

/** Edits the manifest as it is now, which may be newer than what a view has drawn. */
export function editManifest(edit: ManifestEdit): void {
  const { project, updateManifest } = useProjectStore.getState();
  if (!project) return;
  const edited = edit(project.manifest);
  if (!isSameJson(edited, project.manifest)) updateManifest(edited);
}
