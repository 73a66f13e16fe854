/*
 * Builds the menu of one layer row and, for a row that can hold others, an add button beside it.
 * menuItems decides which entries are offered and which are disabled. The value of a chosen entry
 * is looked up in actions, which hands the row to the shared view. Whether the row can move is
 * worked out by the panel and only shown here.
 */
import { Ellipsis, Plus } from 'lucide-react';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { IconButton } from '../../ui/controls/IconButton';
import { Menu } from '../../ui/controls/Menu';
import type { MenuItem } from '../../ui/controls/menuItem';
import { icon } from '../../ui/icons/icon';
import { openAddLayer } from '../../workbench/openAddLayer';
import { addTextTo } from '../addTextTo';
import { isDuplicableModelRow } from '../duplicateModelRow';
import { moveRefusalText } from '../layerOrder';
import styles from './LayerRow.module.css';
import { type LayersView, useLayersView } from './layersView';

const MoreIcon = icon(Ellipsis, 14);
const PlusIcon = icon(Plus, 14);

interface LayerRowMenuProps {
  readonly row: LayerStackRow;
  readonly canMoveUp: boolean;
  readonly canMoveDown: boolean;
  readonly tabIndex: number;
}

/**
 * The keys must match the values in menuItems: the optional call ignores a value that has no entry
 * here, so its item would do nothing.
 */
const actions: Readonly<Record<string, (view: LayersView, row: LayerStackRow) => void>> = {
  rename: (view, row) => view.startRenaming(row),
  duplicate: (view, row) => view.duplicate(row),
  // Minus one is a step up the list as drawn, plus one a step down.
  up: (view, row) => view.moveStep(row, -1),
  down: (view, row) => view.moveStep(row, 1),
  remove: (view, row) => view.remove(row),
};

/** What can be done with a layer, behind its "More" button; on a container, also what adds to it. */
export function LayerRowMenu({ row, canMoveUp, canMoveDown, tabIndex }: LayerRowMenuProps) {
  const view = useLayersView();
  return (
    <span className={styles.actions}>
      {row.childCount !== undefined && <AddInside row={row} tabIndex={tabIndex} />}
      <Menu
        label={row.title}
        width={200}
        items={menuItems(row, canMoveUp, canMoveDown)}
        onSelect={(action) => actions[action]?.(view, row)}
      >
        <IconButton label={`More for ${row.title}`} tabIndex={tabIndex} className={styles.mark}>
          <MoreIcon />
        </IconButton>
      </Menu>
    </span>
  );
}

function menuItems(row: LayerStackRow, canMoveUp: boolean, canMoveDown: boolean): MenuItem[] {
  // Only a row that can go neither way gets the footer with the reason. The topmost of several
  // peers has "Move up" disabled but can still go down, so it gets none.
  const isStuck = !canMoveUp && !canMoveDown;
  // Duplicating is left out rather than disabled for rows it does not apply to; the view's key
  // handling ignores the shortcut on the same rows.
  return [
    { value: 'rename', label: 'Rename layer', shortcut: 'F2' },
    ...(isDuplicableModelRow(row)
      ? [{ value: 'duplicate', label: 'Duplicate model', shortcut: '⌘D' }]
      : []),
    { kind: 'separator' },
    { value: 'up', label: 'Move up', shortcut: '⌥↑', disabled: !canMoveUp },
    { value: 'down', label: 'Move down', shortcut: '⌥↓', disabled: !canMoveDown },
    { kind: 'separator' },
    { value: 'remove', label: 'Remove layer', shortcut: '⌫', tone: 'danger' },
    ...(isStuck ? [{ kind: 'footer', label: moveRefusalText(row) } as const] : []),
  ];
}

/**
 * A text container gets a new text inside it, while any other calls openAddLayer for an object
 * without telling it the row. For a text group named HUD the label reads "Add text to HUD".
 */
function AddInside({ row, tabIndex }: Pick<LayerRowMenuProps, 'row' | 'tabIndex'>) {
  const isTextGroup = row.kind === 'text';
  const label = `Add ${isTextGroup ? 'text' : 'an object'} to ${row.title}`;
  return (
    <IconButton
      label={label}
      title={label}
      tabIndex={tabIndex}
      className={styles.mark}
      onClick={() => (isTextGroup ? addTextTo(row) : openAddLayer('object'))}
    >
      <PlusIcon />
    </IconButton>
  );
}
