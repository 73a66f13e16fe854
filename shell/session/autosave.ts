import { hostBridge } from '../../bridge/hostBridge';
import {
  clearRecoverySnapshot,
  writeRecoverySnapshot,
} from '../../document/projectFile/recoverySnapshot';
import { currentOpening, currentPath, useSessionStore } from '../../document/session/openProject';
import {
  contentsToRecover,
  isAnyEditorUnsaved,
  isSameWork,
  markWork,
  unsavedTexts,
  type WorkMark,
} from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';

export const autosaveIntervalMs = 30_000;

/**
 * Keeps a recovery copy of unsaved work, and clears it once the work is in its file. Runs until the
 * returned function is called. `onFailure` hears how many attempts in a row have failed.
 */
export function startAutosave(onFailure?: (failures: number) => void): () => void {
  if (!hostBridge()) return () => {};
  let lastSaved: WorkMark = [];
  let failures = 0;
  let isBusy = false;

  const keepLatest = async () => {
    const mark = markAll();
    if (isSameWork(mark, lastSaved)) return;
    isBusy = true;
    const isKept = await keepCopy();
    isBusy = false;
    if (isKept === undefined) {
      // What was typed may be gone again without any edit of the project.
      if (lastSaved.length > 0) clearWhenSaved();
      lastSaved = [];
      return;
    }
    if (isKept) lastSaved = mark;
    failures = isKept ? 0 : failures + 1;
    if (!isKept) onFailure?.(failures);
  };

  const tick = () => isBusy || keepLatest();
  let timer = setInterval(tick, autosaveIntervalMs);
  const stopPath = useSessionStore.subscribe(({ currentPath }, before) => {
    if (currentPath === before.currentPath) return;
    clearInterval(timer);
    timer = setInterval(tick, autosaveIntervalMs);
    clearWhenSaved();
  });
  const stopDirty = useProjectStore.subscribe(({ isDirty }, before) => {
    if (isDirty !== before.isDirty) clearWhenSaved();
  });
  return () => {
    clearInterval(timer);
    stopPath();
    stopDirty();
    // Nothing else looks after the work from here on, and its author may not come back.
    void keepLatest();
  };
}

/** A save clears the copy, but not what is still being typed: that needs a new one. */
const markAll = (): WorkMark => [
  ...markWork(),
  useProjectStore.getState().isDirty,
  ...unsavedTexts().flatMap(({ assetId, text }) => [assetId, text]),
];

const hasUnsavedWork = () => useProjectStore.getState().isDirty || isAnyEditorUnsaved();

/** Nothing comes back when there was nothing to keep. */
async function keepCopy(): Promise<boolean | undefined> {
  const { project } = useProjectStore.getState();
  if (!project || !hasUnsavedWork()) return undefined;
  const opening = currentOpening();
  const takenAt = Date.now();
  try {
    const contents = await contentsToRecover(project);
    // Saved or replaced meanwhile: this copy would outlive the clearing that followed.
    if (!hasUnsavedWork() || opening !== currentOpening()) return undefined;
    return await writeRecoverySnapshot(contents, currentPath(), takenAt);
  } catch {
    return opening === currentOpening() ? false : undefined;
  }
}

function clearWhenSaved(): void {
  const { project, isDirty } = useProjectStore.getState();
  if (project && !isDirty && currentPath()) clearRecoverySnapshot();
}
