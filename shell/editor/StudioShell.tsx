/*
 * Lays out the editor: top bar, tool rail, stage with playback and reactions, and the right panel.
 * The shell owns the current tool and gives it to the rail and the stage, while the rail and the
 * keyboard share one setter. Region sizes and open flags live in the shell store, where splitters
 * and regions meet. Whether the window is narrow is worked out once and handed down, and it
 * decides if the reactions may fold and if the panel floats.
 */
import { useLayoutEffect, useRef } from 'react';
import { useBelowNarrowBreakpoint } from '../../ui/controls/breakpoints';
import { classNames } from '../../ui/controls/classNames';
import { LazyPanel } from '../../workbench/panel/LazyPanel';
import { useShellUi } from '../../workbench/shellUi';
import { useTypedFirst } from '../../workbench/useTypedFirst';
import { RightPanel } from './panel/RightPanel';
import { useFloatingPanel } from './panel/useFloatingPanel';
import { RegionSplitter } from './RegionSplitter';
import { ToolRail } from './rail/ToolRail';
import { useStageTool } from './rail/useStageTool';
import { useToolKeys } from './rail/useToolKeys';
import { SizedRegion } from './SizedRegion';
import styles from './StudioShell.module.css';
import { Stage } from './stage/Stage';
import type { SaveMenuAction } from './topbar/saveMenuItems';
import { TopBar } from './topbar/TopBar';

export interface StudioShellProps {
  readonly onBack: () => void;
  readonly onSave: () => void;
  readonly onSaveMenu: (action: SaveMenuAction) => void;
  readonly onExport: () => void;
  readonly onAddLayer: () => void;
  /** Gives the encrypted package of the open filter. */
  readonly buildPreviewPackage: () => Promise<Blob>;
}

/** The editor of the open filter. */
export function StudioShell(props: StudioShellProps) {
  const { onBack, onSave, onSaveMenu, onExport, onAddLayer, buildPreviewPackage } = props;
  const theme = useShellUi((shell) => shell.theme);
  const mode = useShellUi((shell) => shell.mode);
  const [tool, setTool] = useStageTool();
  const isNarrow = useBelowNarrowBreakpoint();
  useToolKeys(setTool);
  useTypedFirst();
  useFoldedRegions(isNarrow);

  return (
    <div data-theme={theme} data-mode={mode} className={styles.shell}>
      <TopBar onBack={onBack} onSave={onSave} onSaveMenu={onSaveMenu} onExport={onExport} />
      <div className={styles.body}>
        <SizedRegion size="railW" className={styles.rail}>
          <ToolRail tool={tool} onToolChange={setTool} onAddLayer={onAddLayer} />
        </SizedRegion>
        <RegionSplitter region="rail" />
        <main className={styles.centre}>
          <Stage tool={tool} buildPreviewPackage={buildPreviewPackage} />
          <div className={styles.playback}>
            <LazyPanel name="PlaybackBar" title="Playback" isBar />
          </div>
          <Reactions isNarrow={isNarrow} />
        </main>
        <SidePanel isNarrow={isNarrow} />
      </div>
    </div>
  );
}

/** A narrow window has little room: the reactions fold and the right panel makes way. */
function useFoldedRegions(isNarrow: boolean): void {
  // A layout effect runs before the browser paints, so a narrow window never flashes the open
  // regions first. It depends on `isNarrow` alone: it runs on mount and when the breakpoint is
  // crossed, and what the author opens in between stays open. Going from 1600 to 1200 pixels folds
  // the reactions, 1200 to 1100 changes nothing.
  useLayoutEffect(() => {
    const { setReactionsCollapsed, setPanelOverlayOpen } = useShellUi.getState();
    setReactionsCollapsed(isNarrow);
    setPanelOverlayOpen(false);
  }, [isNarrow]);
}

function Reactions({ isNarrow }: { readonly isNarrow: boolean }) {
  const isShown = useShellUi((shell) => shell.reactionsShown);
  // The stored flag counts only while the window is narrow. The hook stands first in the condition
  // because it must run on every render.
  const isFolded = useShellUi((shell) => shell.reactionsCollapsed) && isNarrow;
  if (!isShown) return null;
  return (
    <>
      <RegionSplitter region="reactions" collapsed={isFolded} />
      <SizedRegion
        size="reactionsH"
        className={classNames(styles.reactions, isFolded && styles.folded)}
      >
        <LazyPanel name="ReactionsPanel" title="Reactions" isBar={isFolded} />
      </SizedRegion>
    </>
  );
}

function SidePanel({ isNarrow }: { readonly isNarrow: boolean }) {
  const isOpen = useShellUi((shell) => shell.panelOverlayOpen);
  const panel = useRef<HTMLDivElement>(null);
  // Called ahead of the early return, as the order of hooks must not change. The second argument
  // keeps the floating behaviour off for a docked or closed panel.
  const onKeyDown = useFloatingPanel(panel, isNarrow && isOpen);
  // A wide window ignores the flag and always has the panel.
  if (isNarrow && !isOpen) return null;
  return (
    <>
      {!isNarrow && <RegionSplitter region="panel" />}
      <SizedRegion
        ref={panel}
        size="panelW"
        className={classNames(styles.panel, isNarrow && styles.floating)}
        onKeyDown={onKeyDown}
      >
        <RightPanel />
      </SizedRegion>
    </>
  );
}
