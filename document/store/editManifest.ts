import { isSameJson } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { continueUndoStep, endUndoStep, useProjectStore } from './projectStore';

/** Takes a manifest and gives its edited copy; one that says the same is no edit. */
export type ManifestEdit = (manifest: FilterManifest) => FilterManifest;

/** Edits the manifest as it is now, which may be newer than what a view has drawn. */
export function editManifest(edit: ManifestEdit): void {
  const { project, updateManifest } = useProjectStore.getState();
  if (!project) return;
  const edited = edit(project.manifest);
  if (!isSameJson(edited, project.manifest)) updateManifest(edited);
}

/** The same as a part of the last undo step: for what an import brings along. */
export function continueEdit(edit: ManifestEdit): void {
  continueUndoStep();
  editManifest(edit);
  // An edit that changed nothing would leave the step open to whatever the author does next.
  endUndoStep();
}
