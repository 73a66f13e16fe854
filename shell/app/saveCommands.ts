/*
 * Runs the actions of the save menu and turns their results into toasts. Both ways of saving pass
 * through one function that reports the outcome. Its callers then reduce it, either to a boolean
 * or to the path of a file that matches the project. The menu table is typed by action name, so an
 * action without an entry does not compile.
 */
import { currentPath } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import type { SaveMenuAction } from '../editor/topbar/saveMenuItems';
import { revertToFile } from '../session/openProjectFile';
import { type SaveOutcome, saveProject } from '../session/saveProject';
import { reportOpenFailure } from './openCommands';

/** Saves, and tells the author how it went. */
async function saveAndReport(asNewFile = false): Promise<SaveOutcome> {
  // Errors left from an earlier attempt go first, or they would stand beside a later success.
  toast.clearErrors();
  const outcome = await saveProject({ asNewFile });
  if (outcome.status === 'saved') toast.success('Project saved', outcome.path);
  if (outcome.status === 'failed') {
    toast.error('The project could not be saved', outcome.error);
  }
  if (outcome.status === 'unavailable') {
    toast.error(
      'Studio needs the desktop app to save',
      'The browser build cannot write to your disk.',
    );
  }
  // A status other than these three raises no toast, and both callers treat it as not saved.
  return outcome;
}

/** True when the file was written. */
export async function save(asNewFile = false): Promise<boolean> {
  return (await saveAndReport(asNewFile)).status === 'saved';
}

/** The file that holds the project as it is, written first where needed. */
export async function ensureSavedProjectPath(): Promise<string | null> {
  const path = currentPath();
  // Only a project with a path and no unsaved edits skips the write; a path alone could name a
  // file that is behind.
  if (path && !useProjectStore.getState().isDirty) return path;
  const outcome = await saveAndReport();
  return outcome.status === 'saved' ? outcome.path : null;
}

const saveMenuCommands: Readonly<Record<SaveMenuAction, () => unknown>> = {
  save: () => save(),
  'save-copy': () => save(true),
  'save-template': () =>
    toast.info(
      'Templates cannot be written yet',
      'Studio reads the built-in template catalogue but has nowhere to save one of your own.',
    ),
  revert: () => {
    if (currentPath()) return revertToFile().catch(reportOpenFailure);
    toast.error('This filter has never been saved', 'There is no file to revert to yet.');
  },
};

export function runSaveMenuAction(action: SaveMenuAction): void {
  // With no project open the action is dropped without a notice.
  if (useProjectStore.getState().project) saveMenuCommands[action]();
}
