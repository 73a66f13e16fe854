/*
 * Draws recent projects as a listbox, one `ListRow` each, with the picture, name, contents and age
 * in front and the size, targets and menu trailing. The rows come ready filtered and cut.
 * Selecting a row opens its path, and the other actions are reached through the row's menu.
 */
import { ListRow } from '../../../ui/controls/ListRow';
import { useRovingRows } from '../../../ui/controls/rovingRows';
import { relativeTimeLower } from '../homeTexts';
import { ProjectMenu } from '../projects/ProjectMenu';
import { ProjectRowContents } from '../projects/ProjectRowContents';
import { ProjectSize } from '../projects/ProjectSize';
import type { ProjectActions } from '../projects/projectActions';
import { projectRowMenuItems } from '../projects/projectRows';
import type { RecentProjectRow } from '../projects/recentProjectRows';
import { TargetsSummary } from '../projects/TargetsSummary';
import { Thumbnail } from '../Thumbnail';
import styles from './RecentList.module.css';

interface RecentListProps extends ProjectActions {
  readonly rows: readonly RecentProjectRow[];
  readonly now: number;
}

/**
 * The rest gathers the `ProjectActions` callbacks: the row's menu gets the whole set, while
 * selecting a row uses `onOpen` alone.
 */
export function RecentList({ rows, now, ...actions }: RecentListProps) {
  // `count` has to match the rows drawn, because `tabStop` is compared with a row's place in
  // `rows`. Just the row at that place is tabbable.
  const { tabStop, handleKey } = useRovingRows({ count: rows.length });
  return (
    <div role="listbox" aria-label="Recent projects" className={styles.list} onKeyDown={handleKey}>
      {rows.map((row, place) => (
        <ListRow
          key={row.path}
          tabbable={place === tabStop}
          className={styles.row}
          icon={<Thumbnail kind={row.facts.contents.kinds[0]} className={styles.thumbnail} />}
          label={row.name}
          secondary={
            <>
              <ProjectRowContents row={row} /> — {relativeTimeLower(row.lastOpened, now)}
            </>
          }
          trailing={
            <>
              <span className={styles.size}>
                <ProjectSize row={row} />
              </span>
              <span className={styles.targets}>
                <TargetsSummary targets={row.facts.targets} />
              </span>
              <ProjectMenu row={row} items={projectRowMenuItems(row)} {...actions} />
            </>
          }
          onSelect={() => actions.onOpen(row.path)}
        />
      ))}
    </div>
  );
}
