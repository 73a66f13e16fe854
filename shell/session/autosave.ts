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
import { handOverTypedText } from '../../ui/typedText';

export const autosaveIntervalMs = 30_000;
const typingPauseMs = 10_000;

/**
 * Keeps a recovery copy of unsaved work, and clears it once the work is in its file. Runs until the
 * returned function is called. `onFailure` hears how many attempts in a row have failed.
 */
export function startAutosave(onFailure?: (failures: number) => void): () => void {
  if (!hostBridge()) return () => {};
  let lastSaved: WorkMark = [];
  let failures = 0;
  let isBusy = false;
  /** Another copy is due once the one under way is written. */
  let isOvertaken = false;

  const keepLatest = async (): Promise<void> => {
    if (isBusy) {
      isOvertaken = true;
      return;
    }
    const mark = markAll();
    if (isSameWork(mark, lastSaved)) return;
    isBusy = true;
    const isKept = await keepCopy();
    isBusy = false;
    if (isKept === undefined) {
      // What was typed may be gone again without any edit of the project.
      if (lastSaved.length > 0 && isInFile()) clearRecoverySnapshot();
      lastSaved = [];
    } else {
      if (isKept) lastSaved = mark;
      failures = isKept ? 0 : failures + 1;
      if (!isKept) onFailure?.(failures);
    }
    if (!isOvertaken) return;
    isOvertaken = false;
    return keepLatest();
  };
  /** The copy is out of date, but what an open editor still holds is in no other place. */
  const replaceWhenSaved = () => {
    if (!isInFile()) return;
    if (isAnyEditorUnsaved()) void keepLatest();
    else clearRecoverySnapshot();
  };

  const tick = () => {
    handOverTypedText(typingPauseMs);
    if (!isBusy) void keepLatest();
  };
  let timer = setInterval(tick, autosaveIntervalMs);
  const stopPath = useSessionStore.subscribe(({ currentPath }, before) => {
    if (currentPath === before.currentPath) return;
    clearInterval(timer);
    timer = setInterval(tick, autosaveIntervalMs);
    replaceWhenSaved();
  });
  const stopDirty = useProjectStore.subscribe(({ isDirty }, before) => {
    if (isDirty !== before.isDirty) replaceWhenSaved();
  });
  return () => {
    clearInterval(timer);
    stopPath();
    stopDirty();
    // Nothing else looks after the work from here on, and its author may not come back.
    void keepLatest();
  };
}

/** A copy from before a save, with the same texts, is no longer the right one. */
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

function isInFile(): boolean {
  const { project, isDirty } = useProjectStore.getState();
  return project !== null && !isDirty && currentPath() !== null;
}
