/*
 * Carries out the commands for new, open, save and close, and tells the author how they went. A
 * command that replaces or closes the project asks first, and the consent is handed on to the
 * function that does the replacing. Opening and saving run inside `whileBusy`, which the buttons
 * follow. Each opening keeps the recent list in step: a success adds the path, and a failure of a
 * given path removes it.
 */
import { fileFailure } from '../../../base/fileFailure';
import { hostBridge } from '../../../bridge/hostBridge';
import { saveUnderWay } from '../../../document/session/saveUnderWay';
import { storeDrafts } from '../../../document/session/sessionParts';
import { useProjectStore } from '../../../document/store/projectStore';
import { toast } from '../../../ui/notices/toast';
import { addRecentProject, removeRecentProject } from '../../recents/recentProjects';
import { EmptyProjectFile, openProjectFile } from '../../session/openProjectFile';
import { askToDiscard, type Consent, startProject } from '../../session/replaceProject';
import { projectFileFilter, saveProject } from '../../session/saveProject';
import { reloadRecentProjects, whileBusy } from '../classicWindow';

const loss = 'This project has unsaved changes. They will be lost.';

export async function newFilter(): Promise<void> {
  // Declining ends the command before anything changes, even the error messages on screen.
  const consent = askToDiscard('Start a new filter?', loss);
  if (!consent) return;
  toast.clearErrors();
  await startProject(consent, 'untitled');
}

export function closeFilter(): void {
  if (askToDiscard('Close this filter?', loss)) useProjectStore.getState().clearProject();
}

/** Opens the file at the path, or one that the author picks. */
export async function openFilter(path?: string): Promise<void> {
  // The host is checked first, so without one the author is not asked about a command that could
  // not run.
  const consent = hostBridge() && askToDiscard('Open another project?', loss);
  if (!consent) return;
  await whileBusy(async () => {
    toast.clearErrors();
    try {
      await (path ? open(consent, path) : openPicked(consent));
    } catch (error) {
      reportOpenFailure(error);
      // Only a path that the caller gave is dropped. A failing file from the picker leaves the
      // recent list as it was.
      if (path) removeRecentProject(path);
    }
    // Runs after success and failure alike, since either may have changed the list.
    reloadRecentProjects();
  });
}

async function openPicked(consent: Consent): Promise<void> {
  // A save under way may be writing the very file that is chosen.
  await saveUnderWay();
  // The picker gives the content together with the path, and both go on to `open`. A path from the
  // recent list comes without content.
  const file = await hostBridge()?.openFile([projectFileFilter]);
  if (file) await open(consent, file.filePath, file.data);
}

/**
 * A project that did not open, without an error being thrown, is not added to the recent list.
 */
async function open(consent: Consent, path: string, content?: Uint8Array): Promise<void> {
  if (!(await openProjectFile(path, { consent, content }))) return;
  // The store is read only now, when it holds the project just opened and so the right name.
  addRecentProject(path, useProjectStore.getState().project?.name ?? '', Date.now());
}

/**
 * An empty file gets a message of its own; the other errors are worded by `fileFailure`.
 */
export function reportOpenFailure(error: unknown): void {
  console.error('Failed to open project:', error);
  const reason = error instanceof EmptyProjectFile ? 'The file is empty.' : fileFailure(error);
  toast.error(`Failed to open project: ${reason}`);
}

/** True when the file was written. */
export function saveFilter(asNewFile = false): Promise<boolean> {
  // The result passes through `whileBusy` to the caller, so a caller can wait for the save and go
  // on only if a file was written.
  return whileBusy(async () => {
    toast.clearErrors();
    // What an editor refuses to store stays in it, and counts as unsaved.
    await storeDrafts();
    // Comes after the drafts are stored, or the file would lack what is still in the editors.
    const outcome = await saveProject({ asNewFile });
    if (outcome.status === 'saved') {
      reloadRecentProjects();
      toast.success('Project saved', outcome.path);
    }
    if (outcome.status === 'failed') {
      console.error('Failed to save project:', outcome.error);
      toast.error(`Failed to save project: ${outcome.error}`);
    }
    // An outcome that is neither saved nor failed shows no message and gives false.
    return outcome.status === 'saved';
  });
}
