/*
 * Renders the docking layout and its toolbar around one dockview instance, which is kept in a ref.
 * Once that instance is ready, the stored layout is restored or the default one built, and from
 * then on each layout change is stored and redraws the toolbar. Panels render only an empty
 * `DockTarget`; their content is matched to it by panel id through the `dockPanelTargets` store.
 * The toolbar, the collapsed strip and script requests all act on the same instance, and do
 * nothing while it is null.
 */
import 'dockview-react/dist/styles/dockview.css';
import { type DockviewApi, DockviewReact, type IDockviewPanelProps } from 'dockview-react';
import { Check } from 'lucide-react';
import { useEffect, useReducer, useRef } from 'react';
import { useScriptEditorRequest } from '../../../scripting/editor/scriptEditorRequest';
import { Button } from '../../../ui/controls/Button';
import { Menu } from '../../../ui/controls/Menu';
import { icon } from '../../../ui/icons/icon';
import { useRequests } from '../../app/useRequests';
import { DockTarget, dockPanelTargets } from './DockPortal';
import styles from './DockWorkspace.module.css';
import { type DockPanelId, dockPanelIds, dockPanelTitles } from './dockPanels';
import { readSavedLayout, resetDockLayout, storeDockLayout } from './savedLayout';

const CheckIcon = icon(Check, 14);

function DockPanel({ api }: IDockviewPanelProps) {
  // The cast holds because panels are added with a `DockPanelId` as their id, the same string that
  // names their component.
  const panelId = api.id as DockPanelId;
  useEffect(() => {
    const { setCovered } = dockPanelTargets.getState();
    // The event reports changes only, so the state at mount has to be written first.
    setCovered(panelId, !api.isVisible);
    const listening = api.onDidVisibilityChange(({ isVisible }) => setCovered(panelId, !isVisible));
    // The last `covered` value stays in the store; `useIsInFront` also asks for a target, which
    // turns null when the div unmounts.
    return () => listening.dispose();
  }, [api, panelId]);
  return <DockTarget panelId={panelId} />;
}

/**
 * All ids share one component, which tells the panels apart by `api.id`.
 */
const components = Object.fromEntries(dockPanelIds.map((id) => [id, DockPanel]));

const theme = { name: 'kelvra', className: styles.theme ?? '' };

/** The docking layout: panels as tabs and tiles that the author drags, splits, closes and reopens. */
export function DockWorkspace() {
  const dock = useRef<DockviewApi | null>(null);
  // Which panels are open is read from the dock during render, so React must be told to render
  // again; the count itself is never read.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const isOpen = (id: DockPanelId) => dock.current?.getPanel(id) !== undefined;
  const toggle = (id: DockPanelId) => {
    const panel = dock.current?.getPanel(id);
    if (panel) panel.api.close();
    else if (dock.current) openPanel(dock.current, id);
  };

  useRequests(
    'script',
    useScriptEditorRequest,
    (requests) => requests.openRequest,
    () => dock.current && showScript(dock.current),
  );

  // Counts as open until the dock is ready, so that the collapsed strip does not show up on the
  // first render.
  const hasProperties = dock.current === null || isOpen('properties');
  return (
    <div className={styles.workspace}>
      <div role="toolbar" aria-label="Panel layout" className={styles.bar}>
        {hasProperties && (
          <Button
            variant="quiet"
            title="Collapse Properties to the right edge"
            onClick={() => toggle('properties')}
          >
            ⇥ Properties
          </Button>
        )}
        <Menu
          label="Panels"
          items={dockPanelIds.map((id) => ({
            value: id,
            label: dockPanelTitles[id],
            icon: isOpen(id) ? <CheckIcon /> : <span className={styles.unchecked} />,
          }))}
          onSelect={(id) => toggle(id as DockPanelId)}
        >
          <Button variant="quiet" title="Show / hide panels">
            ⊞ Panels
          </Button>
        </Menu>
        <Button variant="quiet" title="Reset to the default layout" onClick={resetDockLayout}>
          ⟳ Reset
        </Button>
      </div>
      <div className={styles.row}>
        <DockviewReact
          className={styles.dock}
          theme={theme}
          components={components}
          disableFloatingGroups
          onReady={({ api }) => {
            dock.current = api;
            // Must come before `keepSizes`, whose first measurement needs the panels in place.
            restoreLayout(api);
            keepSizes(api);
            api.onDidLayoutChange(() => {
              storeDockLayout(api.toJSON());
              redraw();
            });
            redraw();
          }}
        />
        {!hasProperties && (
          <button
            type="button"
            title="Show Properties"
            className={styles.collapsed}
            onClick={() => toggle('properties')}
          >
            <span>⇤</span>
            <span className={styles.vertical}>Properties</span>
          </button>
        )}
      </div>
    </div>
  );
}

/** In px. */
const sideWidths = { assets: 250, properties: 340 };

function restoreLayout(dock: DockviewApi): void {
  const saved = readSavedLayout();
  if (saved) {
    try {
      dock.fromJSON(saved as Parameters<DockviewApi['fromJSON']>[0]);
      return;
    } catch (error) {
      console.warn('[dock] the saved layout does not fit', error);
      // A failed restore may leave some panels behind, and the default ones are added next under
      // the same ids.
      dock.clear();
    }
  }
  const add = (id: DockPanelId, options?: object) =>
    dock.addPanel({ id, component: id, title: dockPanelTitles[id], ...options });
  const beside = (direction: 'left' | 'right' | 'below') => ({
    position: { referencePanel: 'viewport', direction },
  });
  // Goes first, since the other three are placed relative to it. Assets take 250 px on its left,
  // Properties 340 px on its right, and the bottom dock 260 px below.
  add('viewport');
  add('assets', { ...beside('left'), initialWidth: sideWidths.assets });
  add('properties', { ...beside('right'), initialWidth: sideWidths.properties });
  add('bottomDock', { ...beside('below'), initialHeight: 260 });
}

const sidePanels = [
  { id: 'assets', size: 'width' },
  { id: 'properties', size: 'width' },
  { id: 'bottomDock', size: 'height' },
] as const;

/** The dock shares out the room of a closed tile evenly; it belongs to the 3D view. */
function keepSizes(dock: DockviewApi): void {
  // Holds the sizes from the latest layout change, so that a removal can still look up what they
  // were before it. This relies on the removal being reported ahead of the layout change it
  // causes.
  let sizes = new Map<string, number>();
  const measure = () => {
    sizes = new Map(sidePanels.map(({ id, size }) => [id, dock.getPanel(id)?.api[size] ?? 0]));
  };
  measure();
  dock.onDidLayoutChange(measure);
  dock.onDidRemoveGroup(() => {
    for (const { id, size } of sidePanels) {
      const before = sizes.get(id);
      // Skips the panel that was just closed and those measured as 0. With Assets at 250 px,
      // closing Properties sets Assets back to 250, and the freed width is left to the viewport.
      if (before) dock.getPanel(id)?.api.setSize({ [size]: before });
    }
  });
}

function openPanel(dock: DockviewApi, id: DockPanelId): void {
  // Without a viewport the first open panel serves as reference; in an empty dock there is none,
  // and the panel is added without a position.
  const reference = dock.getPanel('viewport') ?? dock.panels[0];
  dock.addPanel({
    id,
    component: id,
    title: dockPanelTitles[id],
    ...(reference && { position: { referencePanel: reference.id, direction: 'right' } }),
    ...(id in sideWidths && { initialWidth: sideWidths[id as keyof typeof sideWidths] }),
  });
}

/**
 * Brings an open script panel to the front; otherwise adds it as a tab in the viewport's tile, or
 * without a position when the viewport is closed.
 */
function showScript(dock: DockviewApi): void {
  const open = dock.getPanel('scriptEditor');
  if (open) {
    open.api.setActive();
    return;
  }
  const viewport = dock.getPanel('viewport');
  dock.addPanel({
    id: 'scriptEditor',
    component: 'scriptEditor',
    title: dockPanelTitles.scriptEditor,
    ...(viewport && { position: { referencePanel: viewport.id, direction: 'within' } }),
  });
}
