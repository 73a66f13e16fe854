/*
 * Puts the program together: it starts the hooks for session, menu, shortcuts and preview, and
 * keeps in local state which dialogs are open. Project, account and preview live in stores, and
 * commands read them when they are called, not when the app renders. `surface` chooses between
 * home and editor. While a project is open the editor stays mounted, merely hidden behind the home
 * screen, so it keeps its state. Going back, showing the templates from the editor and signing out
 * first pass `askToLeave`, and change nothing if it refuses.
 */
import { lazy, Suspense, useMemo, useState } from 'react';
import { useAccountStore } from '../../account/accountStore';
import type { UpdateRecord } from '../../bridge/hostRecords';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import { clearRecoverySnapshot } from '../../document/projectFile/recoverySnapshot';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { modalStack } from '../../ui/modal/modalStack';
import { ProgressOverlay } from '../../ui/notices/ProgressOverlay';
import { toast } from '../../ui/notices/toast';
import { loadAppPart } from '../../workbench/appParts';
import { openAddLayer } from '../../workbench/openAddLayer';
import { useDocumentTheme } from '../../workbench/useDocumentTheme';
import { BrowserPreviewHelp } from '../dialogs/BrowserPreviewHelp';
import { PreferencesDialog } from '../dialogs/PreferencesDialog';
import { UpdateDialog } from '../dialogs/UpdateDialog';
import { DropOverlay } from '../editor/DropOverlay';
import { HomeLayout } from '../home/HomeLayout';
import { useHomeScreen } from '../home/homeScreen';
import { NewFilterDialog } from '../home/NewFilterDialog';
import type { StartingPointId } from '../home/startingPoints';
import { askToLeave } from '../session/replaceProject';
import { useSession } from '../session/useSession';
import { useProjectShortcuts } from '../shortcuts/useProjectShortcuts';
import { HostedTools } from './HostedTools';
import { Notices } from './Notices';
import {
  askAiPlaceholder,
  createNewFilter,
  openProjectFromDisk,
  openProjectFromPath,
  openTemplate,
  reportOpenFailure,
  revealProjectFile,
} from './openCommands';
import styles from './StudioApp.module.css';
import { runSaveMenuAction, save } from './saveCommands';
import { stopPreview, useAppSurface } from './useAppSurface';
import { useBlendshapeTakes } from './useBlendshapeTakes';
import { useMenuCommands } from './useMenuCommands';
import { usePreviewRefresh } from './usePreviewRefresh';
import { useScreenFocus } from './useScreenFocus';
import { useSelectionUpkeep } from './useSelectionUpkeep';
import { useUpdateCheck } from './useUpdateCheck';

// The home screen shows without these.
const StudioShell = lazy(async () => ({
  default: (await import('../editor/StudioShell')).StudioShell,
}));
/**
 * Rendered only while `exportOpen` is set, so its code is first fetched when somebody exports.
 */
const ExportSurface = lazy(async () => ({
  default: (await import('./ExportSurface')).ExportSurface,
}));

/** A dialog, such as a running export, relies on the project behind it. */
const unlessModal = (command: () => unknown) => () => {
  // The stack is read at the key press, so one command object serves for as long as the app runs.
  if (modalStack.length === 0) command();
};

/**
 * The importer's code is fetched at the drop, not at the start of the app.
 */
async function importFiles(files: File[]): Promise<void> {
  const { importDroppedFiles } = await loadAppPart('DropImport');
  await importDroppedFiles(files);
}

/**
 * Lives outside the component, so `useSession` gets the same object on each render. `save` is
 * wrapped because its first argument means "save as", and nothing a caller passes may be taken for
 * that.
 */
const sessionReports = { save: () => save(), reportOpenFailure };

/**
 * Does nothing unless the preview runs. The controls are optional because the panel that registers
 * them loads late.
 */
function restartPreview(): void {
  const { running, stop, start } = useEnginePreview.getState();
  if (!running) return;
  stop?.();
  // Starts only after the code now running has finished, so stop and start do not fall into the
  // same call. It uses the `start` that was read before stopping.
  queueMicrotask(() => start?.());
}

/** The program behind the sign-in: home or editor, and everything that opens above them. */
export function StudioApp() {
  // Null keeps the dialog closed. An id opens it with that starting point chosen.
  const [newFilterStart, setNewFilterStart] = useState<StartingPointId | null>(null);
  const [exportOpen, setExportOpen] = useState(false);
  const [preferencesOpen, setPreferencesOpen] = useState(false);
  // Null keeps the dialog closed, while an empty object opens it without a seed, as the menu does.
  // The update check opens it with the record it found.
  const [update, setUpdate] = useState<{ readonly seed?: UpdateRecord } | null>(null);
  const [surface, setSurface] = useAppSurface(() => setNewFilterStart(null));
  // Selects a boolean, so an edit to the project does not by itself render the whole app again.
  const isProjectOpen = useProjectStore((store) => store.project !== null);

  useDocumentTheme();
  useSession(sessionReports);
  usePreviewRefresh();
  useSelectionUpkeep();
  useBlendshapeTakes(announceTake);
  useUpdateCheck((seed) => setUpdate({ seed }));
  useMenuCommands({
    openPreferences: () => setPreferencesOpen(true),
    openUpdates: () => setUpdate({}),
  });
  // The empty dependency list keeps the commands the same across renders. That holds only while
  // they use stores and state setters: a value taken from a render, such as `surface`, would stay
  // at its first state.
  useProjectShortcuts(
    useMemo(
      () => ({
        // Saving works above a dialog too, because it does not put another project in place of the
        // open one.
        onSave: () => save(),
        onSaveAs: () => save(true),
        onExport: unlessModal(() => useProjectStore.getState().project && setExportOpen(true)),
        onOpen: unlessModal(openProjectFromDisk),
        onNew: unlessModal(() => setNewFilterStart('blank')),
      }),
      [],
    ),
  );

  const closeExport = () => {
    setExportOpen(false);
    // Its previews may have started the engine, which the home screen has no button for.
    if (surface === 'home') stopPreview();
  };

  // From the home screen there is nothing to leave, so no question is asked. After a refusal the
  // new-filter dialog stays open.
  const showTemplates = () => {
    if (surface !== 'home' && !askToLeave('Close this filter?')) return;
    // Chosen before the surface changes, so the home screen comes up with the templates already
    // showing.
    useHomeScreen.getState().setSection('templates');
    setNewFilterStart(null);
    setSurface('home');
  };
  // One ref for both screens: it goes to the one in front, and the hidden editor gets none.
  const screen = useScreenFocus(surface);

  return (
    <>
      {surface === 'home' && (
        <div ref={screen} tabIndex={-1} data-shortcuts="off" className={styles.screen}>
          <HomeSurface onNewProject={setNewFilterStart} />
        </div>
      )}
      {isProjectOpen && (
        <div
          ref={surface === 'editor' ? screen : undefined}
          tabIndex={-1}
          className={styles.screen}
          hidden={surface === 'home'}
          aria-hidden={surface === 'home'}
        >
          <Suspense>
            <StudioShell
              onBack={() => askToLeave('Close this filter?') && setSurface('home')}
              onSave={() => save()}
              onSaveMenu={runSaveMenuAction}
              onExport={() => setExportOpen(true)}
              onAddLayer={() => openAddLayer()}
              buildPreviewPackage={buildEncryptedProjectPackage}
            />
          </Suspense>
        </div>
      )}

      <HostedTools />
      {newFilterStart && (
        <NewFilterDialog
          initial={newFilterStart}
          onCancel={() => setNewFilterStart(null)}
          onCreate={createNewFilter}
          onShowTemplates={showTemplates}
          onUseTemplate={openTemplate}
        />
      )}
      <Suspense>{exportOpen && <ExportSurface onClose={closeExport} />}</Suspense>
      <BrowserPreviewHelp />
      {preferencesOpen && (
        <PreferencesDialog
          onClose={() => setPreferencesOpen(false)}
          restartPreview={restartPreview}
        />
      )}
      {update && <UpdateDialog seed={update.seed} onClose={() => setUpdate(null)} />}

      <DropOverlay onFiles={importFiles} />
      <ProgressOverlay />
      <Notices surface={surface} />
    </>
  );
}

function announceTake(frames: number): void {
  toast.success(
    'Blendshape take received',
    `${frames} frames. Open a 3D object's Shapes tab to scrub it.`,
  );
}

/** The next author at this machine starts with nothing open. */
function signOut(): void {
  if (!askToLeave('Sign out?')) return;
  useProjectStore.getState().clearProject();
  // Neither this nor the logout is waited for. The project has already left the store when they
  // begin.
  void clearRecoverySnapshot();
  void useAccountStore.getState().logout();
}

interface HomeSurfaceProps {
  readonly onNewProject: (startingPoint: StartingPointId) => void;
}

function HomeSurface({ onNewProject }: HomeSurfaceProps) {
  // An empty name counts as missing, so the email is shown instead, and "You" if that is empty too
  // or no account is there.
  const account = useAccountStore((store) => store.account);
  return (
    <HomeLayout
      accountName={account?.name || account?.email || 'You'}
      onLogout={signOut}
      onNewProject={onNewProject}
      onOpenProject={openProjectFromPath}
      onOpenFile={openProjectFromDisk}
      onRevealProject={revealProjectFile}
      onUseTemplate={openTemplate}
      onAskAi={askAiPlaceholder}
    />
  );
}
