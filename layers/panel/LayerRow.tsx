/*
 * Draws one row of the layer tree and turns clicks, keys and drags on it into calls on the shared
 * LayersView. Facts about the layer come in as props, while renaming and dragging are read from
 * the view's store, so a drag needs no new props. A drag starts by storing the row as dragged. The
 * row under the pointer then records itself as over and accepts or refuses the place, and a drop
 * checks the rules again, clears both and asks the view to move the layer.
 */
import { type DragEvent, type MouseEvent, memo, useId } from 'react';
import { pluralize } from '../../base/pluralize';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { canReorder, reorderBlockReason } from '../../document/stack/reorderRules';
import { useProjectStore } from '../../document/store/projectStore';
import { classNames } from '../../ui/controls/classNames';
import { type DropFeedback, ListRow } from '../../ui/controls/ListRow';
import { StatusPill } from '../../ui/controls/StatusPill';
import { isVisibilityToggleable } from '../visibility';
import { LayerNameInput } from './LayerNameInput';
import styles from './LayerRow.module.css';
import { FoldButton, LayerThumbnail, VisibilityMark } from './LayerRowMarks';
import { LayerRowMenu } from './LayerRowMenu';
import { useLayersView, useViewState } from './layersView';

export interface LayerRowProps {
  readonly row: LayerStackRow;
  /** The Inspector shows it. */
  readonly isSelected: boolean;
  /**
   * Place among the siblings shown, counted from 1 for aria-posinset: the second of two text
   * layers in a group gets position 2 and count 2.
   */
  readonly position?: number;
  readonly count?: number;
  /** The one row that Tab leads to, with its buttons after it. */
  readonly isTabStop: boolean;
  readonly isFolded: boolean;
  readonly canMoveUp: boolean;
  readonly canMoveDown: boolean;
}

/** One layer of the tree. */
export const LayerRow = memo(function LayerRow(props: LayerRowProps) {
  const { row, isSelected, position, count, isTabStop, isFolded, canMoveUp, canMoveDown } = props;
  const view = useLayersView();
  // These selectors yield plain values, so a change in the view's store redraws only the rows
  // whose own answer changes.
  const isRenaming = useViewState(view, ({ renamingId }) => renamingId === row.id);
  const drop = useViewState(view, ({ dragged }) => dropFeedback(dragged, row));
  const refusal = useViewState(view, ({ dragged }) =>
    dragged ? reorderBlockReason(dragged, row) : undefined,
  );
  const descriptionId = useId();
  const { manifest } = useProjectStore.getState().project ?? {};
  const isToggleable = manifest !== undefined && isVisibilityToggleable(row, manifest);
  const isMovable = row.reorder.kind !== 'fixed';
  const errors = row.issues.filter(({ level }) => level === 'error');
  // A refusal during a drag takes the place of the issues, and any error hides the lesser ones:
  // one error and two warnings give the error's message alone, while two warnings without an error
  // give both, joined by a dot.
  const description =
    refusal ?? (errors.length > 0 ? errors : row.issues).map(({ message }) => message).join(' · ');
  // Screen readers also hear that the layer is hidden. The filter drops false and the empty text,
  // so a hidden layer without issues gives just "hidden", and a shown one gives empty text and
  // therefore no aria-describedby.
  const spokenDescription = [!row.enabled && 'hidden', description].filter(Boolean).join(' · ');
  // Takes the buttons of the other rows out of the Tab order, so that Tab does not walk through
  // the whole tree.
  const tabIndex = isTabStop ? 0 : -1;

  // Buttons, the name box and open menus lie in the row, but a press there is not one on the row.
  const keepOwnPresses = (event: MouseEvent<HTMLElement>) => {
    const target = event.target as Element;
    // React bubbles events out of portals, so a press can arrive here from an element outside the
    // row's DOM; contains finds those. For the controls inside, closest also finds the button when
    // the press landed on its icon.
    const isInside = event.currentTarget.contains(target);
    if (!isInside || target.closest('button, input')) event.preventDefault();
  };

  const dragOver = (event: DragEvent) => {
    const { dragged, over } = view.state.getState();
    if (!dragged) return;
    // dragover fires again and again while the pointer rests, so the store is written only when
    // the row changes. This comes before the rules are asked, because the panel needs over to say
    // why a place is refused.
    if (over !== row) view.state.setState({ over: row });
    if (!canReorder(dragged, row)) return;
    // An element takes a drop only if its dragover is cancelled; the returns above leave the
    // browser's refusal in force.
    event.preventDefault();
    event.dataTransfer.dropEffect = 'move';
  };

  const dropHere = (event: DragEvent) => {
    const { dragged } = view.state.getState();
    if (!dragged || !canReorder(dragged, row)) return;
    event.preventDefault();
    // The drag ends in the store before the manifest changes, so the redrawn tree carries no drop
    // feedback.
    view.state.setState({ dragged: null, over: null });
    view.moveTo(dragged, row);
  };

  return (
    <ListRow
      {...(isRenaming && { draggable: false })}
      role="treeitem"
      aria-label={row.title}
      aria-describedby={spokenDescription ? descriptionId : undefined}
      data-hidden={!row.enabled || undefined}
      aria-expanded={row.childCount === undefined ? undefined : !isFolded}
      data-row-id={row.id}
      title={description || undefined}
      level={row.depth + 1}
      posinset={position}
      setsize={count}
      depth={row.depth}
      selected={isSelected}
      tabbable={isTabStop}
      drop={drop}
      className={classNames(styles.row, !isMovable && styles.stuck)}
      icon={
        <>
          {row.childCount !== undefined && (
            <FoldButton row={row} isFolded={isFolded} tabIndex={tabIndex} />
          )}
          <VisibilityMark row={row} isToggleable={isToggleable} tabIndex={tabIndex} />
          <LayerThumbnail row={row} />
        </>
      }
      label={
        isRenaming ? (
          <LayerNameInput row={row} />
        ) : (
          <span className={styles.titleLine}>
            {/* biome-ignore lint/a11y/noStaticElementInteractions: F2 and the menu do the same */}
            <span className={styles.title} onDoubleClick={() => view.startRenaming(row)}>
              {row.title}
            </span>
            {row.pipelinePhase && (
              <StatusPill
                shape="tag"
                className={classNames(row.pipelinePhase === 'after3D' && styles.after3D)}
              >
                {row.pipelinePhase === 'after3D' ? 'After 3D' : 'Before 3D'}
              </StatusPill>
            )}
            {errors.length > 0 && (
              <StatusPill tone="error" className={styles.errors}>
                {pluralize(errors.length, 'error')}
              </StatusPill>
            )}
          </span>
        )
      }
      secondary={
        <span className={classNames(row.subtitle.includes('.frag') && styles.mono)}>
          {row.subtitle}
        </span>
      }
      trailing={
        <>
          {spokenDescription && (
            <span id={descriptionId} hidden>
              {spokenDescription}
            </span>
          )}
          {row.id !== 'camera' && (
            <LayerRowMenu
              row={row}
              canMoveUp={canMoveUp}
              canMoveDown={canMoveDown}
              tabIndex={tabIndex}
            />
          )}
        </>
      }
      onClick={keepOwnPresses}
      onSelect={() => view.select(row)}
      onMove={isMovable ? (direction) => view.moveStep(row, direction) : undefined}
      onKeyDown={(event) => {
        // Keys pressed on a button in the row bubble up here with the button as their target;
        // without the first test, Delete there would remove the layer.
        if (event.target === event.currentTarget && view.handleKey(row, event)) {
          // Cancelled only for keys that the view took, so an arrow does not also scroll the panel
          // and other keys keep their usual effect.
          event.preventDefault();
        }
      }}
      onDragStart={(event) => {
        event.dataTransfer.setData('text/plain', row.id);
        event.dataTransfer.effectAllowed = 'move';
        // Browsers withhold the data in dataTransfer until the drop, so dragover has to find the
        // dragged row in the store.
        view.state.setState({ dragged: row });
      }}
      onDragEnd={() => view.state.setState({ dragged: null, over: null })}
      onDragOver={dragOver}
      onDrop={dropHere}
    />
  );
});

/**
 * Null means that no drag is going on. Ids are compared first, so the dragged row is marked as the
 * source whatever the rules say about moving it onto itself.
 */
function dropFeedback(dragged: LayerStackRow | null, row: LayerStackRow): DropFeedback | null {
  if (!dragged) return null;
  if (dragged.id === row.id) return 'source';
  return canReorder(dragged, row) ? 'ok' : 'no';
}
