/*
 * Draws the bar at the top of the classic layout: the brand, the file buttons, the project name
 * with its unsaved mark, the preview controls and the layout switch. Whether a project is open is
 * worked out once, from the opening that the project store gives, and decides which of these parts
 * appear. The buttons keep no state of their own. They call the file commands or set a store, and
 * the stores that the bar listens to bring it up to date.
 */
import { openingOf, useSessionStore } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { RunPreviewButton } from '../../../preview/panel/RunPreviewButton';
import { runToAllDestinations } from '../../../preview/runToAllDestinations';
import { PreviewWindowControl } from '../../../preview/window/PreviewWindowControl';
import { BrandMark } from '../../../ui/controls/BrandMark';
import { Button } from '../../../ui/controls/Button';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { keyNames } from '../../../ui/keyNames';
import { useUnsavedWork } from '../../../workbench/unsavedWork';
import { setClassicWindow, useClassicWindow } from '../classicWindow';
import { setDockUsed, useDockUsed } from '../layoutChoice';
import { reviewExport } from './exportFilter';
import { closeFilter, newFilter, openFilter, saveFilter } from './fileCommands';
import styles from './HeaderBar.module.css';

/**
 * The change handler compares with `'dock'` alone, so a value added here would count as classic
 * until that handler knows it.
 */
const layouts = [
  { value: 'classic', label: <span title="Classic floating layout">▢ Classic</span> },
  { value: 'dock', label: <span title="Dockable IDE layout">▦ Dock</span> },
];

export function HeaderBar() {
  // Takes just the name out of the store, so edits elsewhere in the project leave this value the
  // same.
  const displayName = useProjectStore(({ project }) => project?.manifest.displayName);
  // Null means that no project is open. The same value is the key of the preview button: when
  // another project opens, React mounts a new button, and nothing that the old one held carries
  // over.
  const opening = useProjectStore(({ project }) => openingOf(project));
  const hasProject = opening !== null;
  const isUnsaved = useUnsavedWork();
  const usesDock = useDockUsed();
  return (
    <header className={styles.bar}>
      <BrandMark size={18} />
      <span className={styles.product}>Kelvra{'\u00a0'}Studio</span>
      <FileButtons hasProject={hasProject} />
      <div className={styles.middle}>
        {hasProject && <h1 className={styles.name}>{displayName}</h1>}
        {hasProject && isUnsaved && (
          <span
            role="img"
            aria-label="Unsaved changes"
            title="Unsaved changes"
            className={styles.dot}
          />
        )}
      </div>
      {hasProject && (
        <>
          <PreviewWindowControl variant="classic" />
          <RunPreviewButton
            key={opening}
            hasProject
            onRun={runToAllDestinations}
            onOpenSetup={() => setClassicWindow({ liveSetupOpen: true })}
          />
        </>
      )}
      <SegmentedControl
        aria-label="Layout"
        value={usesDock ? 'dock' : 'classic'}
        items={layouts}
        onChange={(layout) => setDockUsed(layout === 'dock')}
      />
    </header>
  );
}

/**
 * New and Close stay enabled while a task runs; Open, Save, Save As and Export wait for it to end.
 */
function FileButtons({ hasProject }: { readonly hasProject: boolean }) {
  // The store keeps a number, not a flag: with two tasks running and one of them ended, 1 is still
  // above 0 and the buttons stay disabled. Open reads "Loading…" for as long, whatever the task
  // is.
  const isBusy = useClassicWindow(({ running }) => running > 0);
  // Changes the tooltip of Save and nothing else; the click is the same with or without a file.
  const hasFile = useSessionStore(({ currentPath }) => currentPath !== null);
  // Open and Save are called through arrow functions because their commands take an optional
  // argument. Passed directly, `saveFilter` would get the click event as `asNewFile`, which is
  // truthy, and `openFilter` would get it as a path.
  return (
    <div role="toolbar" aria-label="File" className={styles.files}>
      <Button variant="quiet" onClick={newFilter}>
        New
      </Button>
      <Button variant="quiet" disabled={isBusy} onClick={() => openFilter()}>
        {isBusy ? 'Loading…' : 'Open'}
      </Button>
      {hasProject && (
        <>
          <Button
            variant="quiet"
            disabled={isBusy}
            title={hasFile ? keyNames('Save (⌘S)') : 'Save — choose a name and location'}
            onClick={() => saveFilter()}
          >
            Save
          </Button>
          <Button
            variant="quiet"
            disabled={isBusy}
            title="Save As — choose a new name and location"
            onClick={() => saveFilter(true)}
          >
            Save As
          </Button>
          <Button variant="quiet" disabled={isBusy} onClick={reviewExport}>
            Export
          </Button>
          <Button variant="quiet" onClick={closeFilter}>
            Close
          </Button>
        </>
      )}
    </div>
  );
}
