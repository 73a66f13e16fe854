import { useEffect } from 'react';
import type { HostApi } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import {
  clearRecoverySnapshot,
  recoverySettled,
} from '../../document/projectFile/recoverySnapshot';
import { setCurrentPath } from '../../document/session/openProject';
import { isAnyEditorUnsaved, storeDrafts } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { handOverTypedText } from '../../ui/typedText';
import { isWorkUnsaved, watchUnsavedWork } from '../../workbench/unsavedWork';
import { startAutosave } from './autosave';
import { offerRecovery } from './recovery';

/** How an editor saves, and how it tells of what went wrong. Must be the same object throughout. */
export interface SessionReports {
  /** True when the file was written. */
  save(): Promise<boolean>;
  reportOpenFailure(error: unknown): void;
  /** Hears how many attempts in a row have failed. */
  onAutosaveFailure?(failures: number): void;
}

/** Guards the author's work for as long as the editor shows. */
export function useSession(reports: SessionReports): void {
  useEffect(() => {
    // The project outlives a sign-out, its file does not: the next author may be another one.
    setCurrentPath(null);
    let isShown = true;
    let stopAutosave = () => {};
    guardClose(reports);
    offerRecovery(() => isShown)
      .catch(reports.reportOpenFailure)
      .then(() => {
        // Earlier, it could replace or clear the very copy that is on offer.
        if (isShown) stopAutosave = startAutosave(reports.onAutosaveFailure);
      });
    return () => {
      isShown = false;
      stopAutosave();
    };
  }, [reports]);
}

let isGuarded = false;

/** Once for all: the project outlives the app root, and a window can be closed while signed out. */
function guardClose({ save }: SessionReports): void {
  const host = hostBridge();
  if (!host || isGuarded) return;
  isGuarded = true;
  const store = useProjectStore;
  const isUnsaved = () => store.getState().isDirty || isAnyEditorUnsaved();
  host.onCloseRequest(async (action) => {
    handOverTypedText();
    // Edited while it was written, the project is not safe to close yet.
    const isSaved = action === 'save' && (await saveAll(save)) && !isUnsaved();
    if (isSaved) clearRecoverySnapshot();
    // The page may end with the answer: a copy not yet cleared would be offered as unsaved work.
    await recoverySettled();
    if (action === 'save') return { saved: isSaved };
    return { dirty: isUnsaved(), name: store.getState().project?.name };
  });
  mirrorUnsaved(host);
}

/** Tells the host ahead: a page that is too busy to answer a close in time is judged by this alone. */
function mirrorUnsaved(host: HostApi): void {
  let told: boolean | undefined;
  const tell = () => {
    const isNow = isWorkUnsaved();
    if (isNow !== told) host.notifyDirty(isNow);
    told = isNow;
  };
  tell();
  watchUnsavedWork(tell);
}

async function saveAll(save: SessionReports['save']): Promise<boolean> {
  if (await storeDrafts()) return save();
  toast.error('The project was not saved', 'The open editor cannot store its text as it is.');
  return false;
}
