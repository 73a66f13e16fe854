/*
 * Lays out the bar over the editor: the project's name and state, the mode switch, the preview
 * controls, undo and redo, saving and export. TopBar reads the project status once and spreads it
 * into ProjectSummary and HistoryButtons, so both draw from the same snapshot. Saving, exporting
 * and going back are handed up through the props, while the mode, the panel and the history are
 * changed directly in their stores.
 */
import { useProjectStore } from '../../../document/store/projectStore';
import { BrandMark } from '../../../ui/controls/BrandMark';
import { Button } from '../../../ui/controls/Button';
import { useBelowNarrowBreakpoint } from '../../../ui/controls/breakpoints';
import { classNames } from '../../../ui/controls/classNames';
import { IconButton } from '../../../ui/controls/IconButton';
import { Menu } from '../../../ui/controls/Menu';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { shellModeOptions } from '../../../workbench/shellModeOptions';
import { type ShellMode, useShellUi } from '../../../workbench/shellUi';
import { useAppPart } from '../../../workbench/useAppPart';
import { ChevronDownIcon, ChevronLeftIcon, RedoIcon, SaveIcon, UndoIcon } from '../shellIcons';
import { PlayButton } from './PlayButton';
import { PreviewSourceSelect } from './PreviewSourceSelect';
import { type SaveMenuAction, saveMenuItems } from './saveMenuItems';
import styles from './TopBar.module.css';
import { type ProjectStatus, useProjectStatus } from './useProjectStatus';

export interface TopBarProps {
  readonly onBack: () => void;
  readonly onSave: () => void;
  /**
   * Gets the value of the chosen entry in saveMenuItems; that includes "save", which arrives here
   * and not through onSave.
   */
  readonly onSaveMenu: (action: SaveMenuAction) => void;
  readonly onExport: () => void;
}

/** The open project, and what is done with it as a whole. */
export function TopBar({ onBack, onSave, onSaveMenu, onExport }: TopBarProps) {
  const isNarrow = useBelowNarrowBreakpoint();
  const status = useProjectStatus();
  return (
    <header className={styles.bar}>
      <Tooltip text="Back to home" side="bottom">
        <Button variant="quiet" aria-label="Back to home" className={styles.back} onClick={onBack}>
          <ChevronLeftIcon />
          <BrandMark size={22} />
        </Button>
      </Tooltip>
      <ProjectSummary {...status} />
      <span className={styles.space} />
      <ModeSwitch />
      <div className={styles.group}>
        <PreviewSourceSelect />
        <PlayButton />
        <PreviewWindow />
      </div>
      <HistoryButtons {...status} />
      <div className={styles.group}>
        <SaveButtons onSave={onSave} onSaveMenu={onSaveMenu} />
        <Button variant="primary" onClick={onExport}>
          Export
        </Button>
      </div>
      {isNarrow && <PanelToggle />}
    </header>
  );
}

/**
 * The name is optional, so the heading falls back to its own text while title stays unset; an
 * empty summary leaves out its span entirely.
 */
function ProjectSummary({ name, saveLabel, saveTone, summary }: ProjectStatus) {
  return (
    <div className={styles.project}>
      <h1 className={styles.name} title={name}>
        {name ?? 'No project open'}
      </h1>
      <StatusPill tone={saveTone}>
        <span className={styles.saveLabel}>{saveLabel}</span>
      </StatusPill>
      {summary && <span className={styles.summary}>{summary}</span>}
    </div>
  );
}

/**
 * The control deals in plain strings; the cast holds as long as shellModeOptions offers nothing
 * but ShellMode values.
 */
function ModeSwitch() {
  const mode = useShellUi((shell) => shell.mode);
  return (
    <SegmentedControl
      aria-label="How much of Studio to show"
      value={mode}
      items={shellModeOptions}
      onChange={(value) => useShellUi.getState().setMode(value as ShellMode)}
    />
  );
}

function PreviewWindow() {
  // Draws nothing until the LivePreview part is available, since the control comes from that part
  // and not from the shell.
  const livePreview = useAppPart('LivePreview');
  return livePreview && <livePreview.PreviewWindowControl variant="shell" />;
}

function HistoryButtons({ canUndo, canRedo }: ProjectStatus) {
  const { undo, redo } = useProjectStore.getState();
  // The label doubles as tooltip and button label, so a disabled button also says why it is
  // disabled.
  const undoLabel = canUndo ? 'Undo' : 'Undo — nothing to undo';
  const redoLabel = canRedo ? 'Redo' : 'Redo — nothing to redo';
  return (
    <div className={styles.joined}>
      <Tooltip text={undoLabel}>
        <IconButton label={undoLabel} disabled={!canUndo} onClick={undo}>
          <UndoIcon />
        </IconButton>
      </Tooltip>
      <Tooltip text={redoLabel}>
        <IconButton label={redoLabel} disabled={!canRedo} onClick={redo}>
          <RedoIcon />
        </IconButton>
      </Tooltip>
    </div>
  );
}

/**
 * Save goes straight to onSave, while the menu reports its entry as a string that is cast back to
 * SaveMenuAction; an entry added to saveMenuItems must therefore carry a value of that type.
 */
function SaveButtons({ onSave, onSaveMenu }: Pick<TopBarProps, 'onSave' | 'onSaveMenu'>) {
  return (
    <div className={styles.joined}>
      <Button icon={<SaveIcon />} onClick={onSave}>
        Save
      </Button>
      <Menu
        label="More save options"
        width={224}
        items={saveMenuItems}
        onSelect={(action) => onSaveMenu(action as SaveMenuAction)}
      >
        <IconButton label="More save options" className={styles.more}>
          <ChevronDownIcon />
        </IconButton>
      </Menu>
    </div>
  );
}

/**
 * The open state lives in the shell store, and each click writes the opposite of the state last
 * drawn.
 */
function PanelToggle() {
  const isOpen = useShellUi((shell) => shell.panelOverlayOpen);
  return (
    <Tooltip text="Show the Layers, Files and AI panel">
      <IconButton
        label={isOpen ? 'Hide the right panel' : 'Show the right panel'}
        selected={isOpen}
        className={classNames(styles.panelToggle, isOpen && styles.open)}
        onClick={() => useShellUi.getState().setPanelOverlayOpen(!isOpen)}
      >
        <ChevronLeftIcon size={14} />
      </IconButton>
    </Tooltip>
  );
}
