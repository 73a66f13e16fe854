import { useEffect } from 'react';
import { hostBridge } from '../../document/projectFile/userDataFolder';
import { useProjectStore } from '../../document/store/projectStore';
import { startAutosave } from '../session/autosave';
import { setCurrentPath } from '../session/openProject';
import { offerRecovery } from '../session/recovery';
import { reportOpenFailure } from './openCommands';
import { save } from './saveCommands';

/** Guards the author's work for as long as the app root shows. */
export function useSession(): void {
  useEffect(() => {
    // The project outlives a sign-out, its file does not: the next author may be another one.
    setCurrentPath(null);
    let isShown = true;
    offerRecovery(() => isShown).catch(reportOpenFailure);
    const stopAutosave = startAutosave();
    const stopGuard = installCloseGuard();
    return () => {
      isShown = false;
      stopAutosave();
      stopGuard();
    };
  }, []);
}

function installCloseGuard(): () => void {
  const host = hostBridge();
  if (!host) return () => {};
  const store = useProjectStore;
  const removeGuard = host.onCloseRequest(async (action) => {
    if (action === 'query') {
      const { isDirty, project } = store.getState();
      return { dirty: isDirty, name: project?.name };
    }
    // Edited while it was written, the project is not safe to close yet.
    return { saved: (await save()) && !store.getState().isDirty };
  });
  host.notifyDirty(store.getState().isDirty);
  const stopMirror = store.subscribe(({ isDirty }, before) => {
    if (isDirty !== before.isDirty) host.notifyDirty(isDirty);
  });
  return () => {
    removeGuard();
    stopMirror();
  };
}
