/*
 * Saves the open project to its file, one save at a time. A call first waits for the save under
 * way, and then either shares its outcome or starts a save of its own. The save settles the path,
 * by a dialog if need be, marks the state of the work, gathers and packs the contents, and writes
 * them. Some of these steps wait, and the project may be edited or replaced meanwhile, so the
 * opening and the mark are compared again before the path and the unsaved mark are updated.
 */
import { renameFilterCloudState } from '../../account/cloudState';
import { fileFailure } from '../../base/fileFailure';
import { safeFileName } from '../../base/safeFileName';
import type { HostApi } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import { writeLargeFile } from '../../bridge/writeLargeFile';
import { withProjectName } from '../../document/manifest/defaultManifest';
import { writeProjectFile } from '../../document/projectFile/projectFile';
import { noteSave } from '../../document/projectFile/recoverySnapshot';
import {
  currentOpening,
  currentPath,
  otherProjectOpen,
  setCurrentPath,
} from '../../document/session/openProject';
import { trackSave } from '../../document/session/saveUnderWay';
import { contentsToSave, isSameWork, markWork } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { beginProgressTask, type ProgressTask } from '../../ui/notices/taskProgress';
import { handOverTypedText } from '../../ui/typedText';
import { addRecentProject } from '../recents/recentProjects';

export const projectFileFilter = { name: 'Kelvra Project', extensions: ['kelvraproj'] } as const;

export type SaveOutcome =
  | { readonly status: 'saved'; readonly path: string }
  | { readonly status: 'cancelled' }
  | { readonly status: 'failed'; readonly error: string }
  /** There is no project, or no host to write it. */
  | { readonly status: 'unavailable' };

export interface SaveOptions {
  /** Asks for a file also when the project has one, and goes on with the new one. */
  readonly asNewFile?: boolean;
}

/**
 * Null while no save runs. It is cleared before the promise in it settles, so a waiting call that
 * wakes finds either null or the next save already begun.
 */
let running: { readonly opening: string | null; readonly save: Promise<SaveOutcome> } | null = null;

/** Writes the open project to its file. Saves run one after another. */
export async function saveProject({ asNewFile = false }: SaveOptions = {}): Promise<SaveOutcome> {
  handOverTypedText();
  const opening = currentOpening();
  while (running) {
    const earlier = running;
    const outcome = await earlier.save;
    if (opening !== currentOpening()) return { status: 'failed', error: otherProjectOpen };
    // The earlier save has done what this one was asked for.
    const isAnswered = outcome.status !== 'saved' || !useProjectStore.getState().isDirty;
    // A project still unsaved was edited during the earlier save, so this call goes on to write
    // the edit. A cancelled or failed save is not tried again, and a save to a new file is never
    // answered by another.
    if (!asNewFile && isAnswered && opening === earlier.opening) return outcome;
  }
  const host = hostBridge();
  if (!host || !useProjectStore.getState().project) return { status: 'unavailable' };
  const task = beginProgressTask('Saving project');
  const outcome = save(host, task, asNewFile)
    .catch((error: unknown) => ({ status: 'failed', error: fileFailure(error) }) as const)
    .finally(() => {
      running = null;
      task.done();
    });
  running = { opening, save: outcome };
  trackSave(outcome);
  return outcome;
}

async function save(host: HostApi, task: ProgressTask, asNewFile: boolean): Promise<SaveOutcome> {
  const opening = currentOpening();
  const oldPath = currentPath();
  const isChosen = asNewFile || !oldPath;
  const path = isChosen ? await choosePath(host) : oldPath;
  if (!path) return { status: 'cancelled' };
  const { project, renameProject, setDirty } = useProjectStore.getState();
  // The project may have changed while the dialog was open. The error ends as a failed outcome in
  // saveProject.
  if (!project || currentOpening() !== opening) throw new Error(otherProjectOpen);
  const name = (isChosen && nameOfFile(path)) || project.name;
  if (isChosen) {
    renameProject(name);
    // No file holds this name yet, and a failed save leaves it so.
    setDirty(true);
  }

  // Taken after the rename and before the contents, so that the rename does not count as a later
  // edit, while a change made from here on does.
  const saved = markWork();
  const takenAt = Date.now();
  await task.stage('Flattening mask layers', 0.2);
  const contents = await contentsToSave(project);
  await task.stage('Serializing project', 0.45);
  const manifest = isChosen
    ? withProjectName(contents.manifest, name)
    : { ...contents.manifest, name };
  const parts = await writeProjectFile({ ...contents, name, manifest });
  await task.stage('Writing file', 0.85);
  // Noted first, so that a program killed right after the file was replaced does not offer an
  // older recovery copy.
  await noteSave(path, parts, takenAt);
  await writeLargeFile(host, path, parts);

  if (oldPath && oldPath !== path) renameFilterCloudState(oldPath, path);
  addRecentProject(path, name, Date.now());
  if (currentOpening() === opening) {
    setCurrentPath(path);
    if (isSameWork(saved, markWork())) setDirty(false);
  }
  return { status: 'saved', path };
}

function choosePath(host: HostApi): Promise<string | null> {
  const name = useProjectStore.getState().project?.name ?? '';
  // Of a name that no file can have, some systems show no dialog at all.
  return host.saveFile(`${safeFileName(name)}.kelvraproj`, [projectFileFilter]);
}

/**
 * Splits at both kinds of slash: 'C:\work\Party Hat.KELVRAPROJ' gives 'Party Hat'. A file named
 * only '.kelvraproj' gives an empty string, and save then keeps the project's name.
 */
function nameOfFile(path: string): string {
  const fileName = path.split(/[/\\]/).at(-1) ?? '';
  return fileName.replace(/\.kelvraproj$/i, '');
}
