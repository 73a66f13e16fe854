/*
 * Puts together the classic editor's window and starts the services that run while it is mounted.
 * Hooks look after the session, undo, keys, preview refresh and face takes, and one effect
 * attaches the remaining listeners and detaches them at the end. The middle of the window depends
 * on whether a project is open, while the header, notices, status bar and dialog hosts stay
 * mounted in both cases.
 */
import { useEffect } from 'react';
import { hostBridge } from '../../bridge/hostBridge';
import { useProjectStore } from '../../document/store/projectStore';
import { VideoImportDialogHost } from '../../import/video-dialog/VideoImportDialogHost';
import { attachLivePreview } from '../../preview/attachLivePreview';
import { runToAllDestinations } from '../../preview/runToAllDestinations';
import { installDefaultMaskContractProbe } from '../../shader/contract/maskContractSupport';
import { ProgressOverlay } from '../../ui/notices/ProgressOverlay';
import { ToastStack } from '../../ui/notices/ToastStack';
import { toast } from '../../ui/notices/toast';
import { useDocumentTheme } from '../../workbench/useDocumentTheme';
import { useMenuUndo } from '../../workbench/useMenuUndo';
import { useTypedFirst } from '../../workbench/useTypedFirst';
import { useBlendshapeTakes } from '../app/useBlendshapeTakes';
import { usePreviewRefresh } from '../app/usePreviewRefresh';
import { useSession } from '../session/useSession';
import { PendingModelDialog } from './assets/PendingModelDialog';
import styles from './ClassicEditor.module.css';
import { reloadRecentProjects, showBottomTab } from './classicWindow';
import { ExportPackage } from './export/ExportPackage';
import { reportOpenFailure, saveFilter } from './file/fileCommands';
import { HeaderBar } from './file/HeaderBar';
import { keepModelRecords } from './file/modelRecords';
import { StartScreen } from './file/StartScreen';
import { StatusBar } from './file/StatusBar';
import { LiveSetup } from './LiveSetup';
import { useClassicKeys } from './useClassicKeys';
import { WorkArea } from './WorkArea';

const failuresBeforeNotice = 3;

/**
 * Made once outside the component, so the session hook gets the same object on every render.
 */
const sessionReports = {
  save: () => saveFilter(),
  reportOpenFailure,
  onAutosaveFailure: (failures: number) => {
    // Tested for equality, so that a lasting fault is reported once: with counts of 1, 2, 3 and 4
    // the notice comes at 3 and not again at 4.
    if (failures !== failuresBeforeNotice) return;
    toast.error(
      'Autosave is not working — your work is not being backed up. Save the project somewhere you have write access.',
    );
  },
};

/**
 * Must stay a constant, because the takes hook subscribes anew whenever its callback changes. The
 * frame count it is passed is ignored.
 */
const showTake = () => showBottomTab('blendshapes');

/** The editor with every setting in one window, which needs no account. */
export function ClassicEditor() {
  // Reduced to a boolean, so that edits to the project do not redraw the whole window; only
  // opening or closing one does.
  const hasProject = useProjectStore(({ project }) => project !== null);
  useDocumentTheme();
  useSession(sessionReports);
  useMenuUndo();
  useTypedFirst();
  useClassicKeys();
  usePreviewRefresh();
  useBlendshapeTakes(showTake);
  useEffect(() => {
    reloadRecentProjects();
    const endings = [
      keepModelRecords(),
      attachLivePreview(),
      installDefaultMaskContractProbe(),
      hostBridge()?.onMenuRefreshPreview(() => void runToAllDestinations()),
    ];
    return () => {
      // The menu listener is undefined without a host, hence the optional call.
      for (const end of endings) end?.();
    };
  }, []);

  return (
    <div className={styles.window}>
      <HeaderBar />
      <ToastStack />
      <ProgressOverlay />
      <VideoImportDialogHost />
      {hasProject ? <WorkArea /> : <StartScreen />}
      <StatusBar />
      <ExportPackage />
      <PendingModelDialog />
      <LiveSetup />
    </div>
  );
}
