/*
 * Lists the layers of the shown project by stage and owns the LayersView that the rows share
 * through context. The manifest gives the rows, folding filters them, and the places, possible
 * moves and tab stop are worked out from what is left. Actions on a row go to the view, which
 * edits the store, and the changed manifest comes round as new rows. The selection lives outside
 * the panel and arrives as inspectedId, and the tree follows it by revealing that row.
 */
import { Plus } from 'lucide-react';
import { type FocusEvent, memo, useEffect, useMemo, useState } from 'react';
import { openingOf } from '../../document/session/openProject';
import { countTopLevelRows } from '../../document/stack/countTopLevelRows';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { reorderBlockReason } from '../../document/stack/reorderRules';
import { layerStackFooter, stageGroups } from '../../document/stack/stageGroups';
import { useProjectStore } from '../../document/store/projectStore';
import { EmptyState } from '../../ui/controls/EmptyState';
import { IconButton } from '../../ui/controls/IconButton';
import { icon } from '../../ui/icons/icon';
import { openAddLayer } from '../../workbench/openAddLayer';
import { useShownProject } from '../../workbench/useShownProject';
import { useInspectedRow } from '../inspectedRow';
import { stepTarget, treePlaces } from '../layerOrder';
import { LayerRow } from './LayerRow';
import styles from './LayersPanel.module.css';
import {
  LayersView,
  LayersViewContext,
  useLayersView,
  useViewState,
  withoutFolded,
} from './layersView';

const PlusIcon = icon(Plus, 15);

/** Everything that the filter draws and plays, in the order of the engine's stages. */
export function LayersPanel() {
  // Ids repeat between filters: what was selected or folded in one means nothing in the next.
  const opening = useProjectStore(({ project }) => openingOf(project));
  // A new key makes React drop the old panel together with its view and build both anew.
  return <OpenLayers key={opening} />;
}

function OpenLayers() {
  // The initializer runs once for each mount, so the rows keep one and the same view across
  // redraws.
  const [view] = useState(() => new LayersView());
  const project = useShownProject();
  const inspectedId = useInspectedRow()?.id;
  // The very same rows after an edit that changes none of them.
  const rows = project && currentLayerStack(project.manifest, project.assets);
  if (!rows) {
    return (
      <div className={styles.empty}>
        <EmptyState title="No project open" hint="Open or create a filter to see its layers." />
      </div>
    );
  }
  return (
    <LayersViewContext value={view}>
      <header className={styles.header}>
        <h2 className={styles.title}>Layers</h2>
        <span className={styles.count}>{countTopLevelRows(rows)}</span>
        <IconButton
          label="Add a layer"
          title="Add a layer"
          className={styles.add}
          onClick={() => openAddLayer()}
        >
          <PlusIcon />
        </IconButton>
      </header>
      <LayerTree rows={rows} inspectedId={inspectedId} />
      <p className={styles.footer}>{layerStackFooter}</p>
      <DragRefusal />
    </LayersViewContext>
  );
}

interface LayerTreeProps {
  readonly rows: readonly LayerStackRow[];
  readonly inspectedId: string | undefined;
}

/**
 * With rows and inspectedId unchanged the tree is skipped, so a project edit that touches no layer
 * redraws none. Changes of folding and focus come in through the view instead.
 */
const LayerTree = memo(function LayerTree({ rows, inspectedId }: LayerTreeProps) {
  const view = useLayersView();
  const folded = useViewState(view, (state) => state.folded);
  const currentId = useViewState(view, (state) => state.currentId);
  // Unchanged rows and folds give the same array, and with it the same places and moves below.
  const visible = useMemo(() => withoutFolded(rows, folded), [rows, folded]);
  const places = useMemo(() => treePlaces(visible), [visible]);
  // Uses the same stepTarget and visible rows as the view's moveStep, so an enabled menu entry has
  // a target to go to. Rows receive two booleans instead of the map, so a rebuilt map alone does
  // not redraw them.
  const moves = useMemo(
    () =>
      new Map(
        visible.map((row) => [
          row.id,
          {
            up: stepTarget(visible, row, -1) !== undefined,
            down: stepTarget(visible, row, 1) !== undefined,
          },
        ]),
      ),
    [visible],
  );
  // Searched in all rows and not just the visible ones, since a row in a folded group has to be
  // found too. The effect below depends on the id and its home but not on the folds, so folding
  // the group of the inspected row does not open it again at once.
  const inspected = rows.find(({ id }) => id === inspectedId);
  // Its settings may take a layer to another group, far from where it was.
  const home = inspected?.parentId ?? inspected?.group;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new home is a new place to look at
  useEffect(() => view.reveal(inspectedId), [view, inspectedId, home]);
  // The row that last had the focus may be folded away or removed. The first visible row then
  // takes over, so Tab can still enter the tree.
  const tabStop = (visible.find(({ id }) => id === currentId) ?? visible[0])?.id;

  // React's onFocus bubbles, so a focused button inside a row makes that row the current one as
  // well.
  const follow = ({ target }: FocusEvent) => {
    const row = target.closest<HTMLElement>('[data-row-id]');
    if (row) view.state.setState({ currentId: row.dataset.rowId });
  };

  return (
    <div
      ref={(tree) => {
        // The view looks up its rows in this element to focus and scroll them; React passes null
        // when the tree is unmounted.
        view.tree = tree;
      }}
      role="tree"
      aria-label="Layers"
      className={styles.tree}
      onFocus={follow}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        // dragleave also fires on the way from one row to the next. Only a target outside the tree
        // counts, and contains is false for null too, as when the pointer leaves the window.
        if (!currentTarget.contains(relatedTarget as Node | null)) {
          view.state.setState({ over: null });
        }
      }}
    >
      {stageGroups.map(({ id, title, note }) => {
        // A stage without visible rows is left out, caption and all.
        const members = visible.filter(({ group }) => group === id);
        if (members.length === 0) return null;
        return (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset has no place in a tree
          <div key={id} role="group" aria-label={`${title} — ${note}`} className={styles.group}>
            <div aria-hidden className={styles.caption}>
              <span className={styles.stage}>{title}</span>
              <span className={styles.stageNote}>{note}</span>
            </div>
            {members.map((row) => (
              <LayerRow
                key={row.id}
                row={row}
                isSelected={row.id === inspectedId}
                position={places.get(row.id)?.position}
                count={places.get(row.id)?.count}
                isTabStop={row.id === tabStop}
                isFolded={folded.has(row.id)}
                canMoveUp={moves.get(row.id)?.up ?? false}
                canMoveDown={moves.get(row.id)?.down ?? false}
              />
            ))}
          </div>
        );
      })}
    </div>
  );
});

/** Browsers show no tooltips during a drag, so the panel itself says why a place is refused. */
function DragRefusal() {
  const view = useLayersView();
  // Needs both rows, so the text goes as soon as the drag ends or leaves the tree.
  const reason = useViewState(view, ({ dragged, over }) =>
    dragged && over ? reorderBlockReason(dragged, over) : undefined,
  );
  return reason ? <p className={styles.refusal}>{reason}</p> : null;
}
