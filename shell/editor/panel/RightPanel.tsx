/*
 * Draws the right panel: a row of tabs and the content of the one that is shown. Mode and tab live
 * in the shell's UI store, so a click on a tab only writes there, and the panel follows when the
 * store changes. The layers tab stacks the layer list, a splitter and the Inspector, and uses keys
 * to mount the list and the Inspector anew.
 */
import { useId } from 'react';
import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { Tabs } from '../../../ui/controls/Tabs';
import { LazyPanel } from '../../../workbench/panel/LazyPanel';
import { rightPanelTabs, shownTab } from '../../../workbench/rightPanelTabs';
import { type RightPanelTab, useShellUi } from '../../../workbench/shellUi';
import { RegionSplitter } from '../RegionSplitter';
import { SizedRegion } from '../SizedRegion';
import { InspectorPanelSlot } from './InspectorPanelSlot';
import styles from './RightPanel.module.css';

/**
 * These functions serve as component types, so they stand outside the render: made anew each time,
 * they would remount the tab's content with every render.
 */
const tabContents: Readonly<Record<RightPanelTab, () => React.ReactNode>> = {
  layers: LayersTab,
  files: () => <LazyPanel name="FilesPanel" title="Files" />,
  code: () => <LazyPanel name="CodePanel" title="Code" />,
  ai: () => <LazyPanel name="AiChatPanel" title="AI" />,
};

/** Layers with the Inspector, files, code and the assistant. */
export function RightPanel() {
  // One id does for all tabs, because a single tabpanel element holds whichever content is shown.
  const contentId = useId();
  const mode = useShellUi((shell) => shell.mode);
  // Derived from the mode as well as the stored tab, so a change of either can switch the content.
  const tab = useShellUi((shell) => shownTab(shell.mode, shell.tab));
  const items = rightPanelTabs(mode);
  const TabContent = tabContents[tab];

  return (
    <section aria-label="Layers, files and AI" className={styles.panel}>
      <header className={styles.header}>
        <Tabs
          aria-label="Right panel"
          value={tab}
          items={items}
          panelIds={Object.fromEntries(items.map(({ value }) => [value, contentId]))}
          onChange={(value) => useShellUi.getState().setTab(value as RightPanelTab)}
          className={styles.tabs}
        />
      </header>
      <div id={contentId} role="tabpanel" aria-label={tab} className={styles.content}>
        <TabContent />
      </div>
    </section>
  );
}

function LayersTab() {
  // Only the opening is selected, so edits that leave it the same do not remount the list.
  const opening = useProjectStore(({ project }) => openingOf(project));
  const selectedId = useShellUi(({ selection }) => selection?.id);
  return (
    <>
      {/* Afresh for each filter: its list starts at the top. */}
      <SizedRegion key={opening} size="layersH" className={styles.layers}>
        <LazyPanel name="LayersPanel" title="Layers" />
      </SizedRegion>
      <RegionSplitter region="layers" />
      {/* Afresh for each layer: its settings start at their top, however far the last were scrolled. */}
      <div key={selectedId} className={styles.inspector}>
        <InspectorPanelSlot />
      </div>
    </>
  );
}
