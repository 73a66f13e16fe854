/*
 * Offers the further actions for one project behind a button, and passes the path of its row to
 * the callback that was chosen. React bubbles clicks along the component tree, so the span around
 * the menu stops them before a clickable row can open the project.
 */
import { IconButton } from '../../../ui/controls/IconButton';
import { Menu } from '../../../ui/controls/Menu';
import type { MenuItem } from '../../../ui/controls/menuItem';
import { HomeMoreIcon } from '../homeIcons';
import styles from './ProjectMenu.module.css';
import type { ProjectActions } from './projectActions';
import type { RecentProjectRow } from './recentProjectRows';

interface ProjectMenuProps extends ProjectActions {
  readonly row: RecentProjectRow;
  readonly items: readonly MenuItem[];
}

export function ProjectMenu({ row, items, onOpen, onReveal, onForget }: ProjectMenuProps) {
  const label = `More for ${row.name}`;
  // Keyed by the value of the menu item. An item whose value has no entry here does nothing when
  // chosen.
  const actions: Readonly<Record<string, (path: string) => void>> = {
    open: onOpen,
    reveal: onReveal,
    forget: onForget,
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps presses from the row around it
    // biome-ignore lint/a11y/useKeyWithClickEvents: the row takes no keys from the menu
    <span className={styles.menu} onClick={(event) => event.stopPropagation()}>
      <Menu label={label} items={items} onSelect={(value) => actions[value]?.(row.path)}>
        <IconButton label={label} className={styles.opener}>
          <HomeMoreIcon />
        </IconButton>
      </Menu>
    </span>
  );
}
