/*
 * Lays out project rows as a table, one row per file, with its contents, last opening, size,
 * targets and actions. It keeps no state: the order is that of the rows it gets, and relative
 * times are reckoned from the now passed in. Cells read the measured facts from the row, and each
 * action goes back to the caller with the path of its project.
 */
import { projectCloudBadge } from '../../../account/cloudState';
import { Button } from '../../../ui/controls/Button';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { formatRelativeTime } from '../../../ui/relativeTime';
import { Thumbnail } from '../Thumbnail';
import { ProjectMenu } from './ProjectMenu';
import { ProjectRowContents } from './ProjectRowContents';
import { ProjectSize } from './ProjectSize';
import styles from './ProjectsTable.module.css';
import type { ProjectActions } from './projectActions';
import { projectRowMenuItems } from './projectRows';
import type { RecentProjectRow } from './recentProjectRows';
import { TargetsSummary } from './TargetsSummary';

interface ProjectsTableProps extends ProjectActions {
  /**
   * Paths serve as React keys, so no two rows may share one.
   */
  readonly rows: readonly RecentProjectRow[];
  readonly now: number;
}

/**
 * Gathers the three file actions so that they can be spread onto each ProjectMenu; onOpen also
 * serves the Open button.
 */
export function ProjectsTable({ rows, now, ...actions }: ProjectsTableProps) {
  return (
    <table className={styles.table}>
      <thead>
        <tr>
          <th scope="col">Filter</th>
          <th scope="col">What’s in it</th>
          <th scope="col">Opened</th>
          <th scope="col">Size</th>
          <th scope="col">Targets</th>
          <th scope="col">
            <span className={styles.hidden}>Actions</span>
          </th>
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr key={row.path}>
            <td className={styles.filter}>
              <FilterCell row={row} />
            </td>
            <td className={styles.contents}>
              <ProjectRowContents row={row} />
            </td>
            <td className={styles.opened}>{formatRelativeTime(row.lastOpened, now)}</td>
            <td>
              <SizeCell row={row} />
            </td>
            <td>
              <TargetsSummary targets={row.facts.targets} />
            </td>
            <td className={styles.actions}>
              <Button onClick={() => actions.onOpen(row.path)}>Open</Button>
              <ProjectMenu row={row} items={menuBesideOpen(row)} {...actions} />
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/**
 * The row has its own Open button, so the entry is dropped from the menu. As a const it is set
 * after ProjectsTable is declared, which works because it is first called on rendering.
 */
const menuBesideOpen = (row: RecentProjectRow) =>
  projectRowMenuItems(row).filter(({ value }) => value !== 'open');

/**
 * The thumbnail takes the first kind alone; a project without kinds gets one with no icon or tint.
 * Name and path may be cut short by the layout, so the title attributes carry them in full. The
 * cloud badge is looked up by path, and only the tone "uploaded" gives it the status shape.
 */
function FilterCell({ row }: { readonly row: RecentProjectRow }) {
  const cloud = projectCloudBadge(row.path);
  return (
    <div className={styles.identity}>
      <Thumbnail kind={row.facts.contents.kinds[0]} className={styles.thumbnail} />
      <div className={styles.names}>
        <p className={styles.title}>
          <span title={row.name} className={styles.name}>
            {row.name}
          </span>
          <StatusPill
            shape={cloud.tone === 'uploaded' ? 'status' : 'tag'}
            tone="good"
            className={styles.cloud}
          >
            {cloud.label}
          </StatusPill>
        </p>
        <p title={row.path} className={styles.path}>
          {row.shortPath}
        </p>
      </div>
    </div>
  );
}

/**
 * Only a failed measurement gets a tooltip with the reason. An empty error text falls back to the
 * general sentence as well, since || is used and not ??.
 */
function SizeCell({ row }: { readonly row: RecentProjectRow }) {
  if (row.status !== 'error') return <ProjectSize row={row} />;
  return (
    <Tooltip text={row.error || 'The package could not be opened.'}>
      <span>
        <ProjectSize row={row} />
      </span>
    </Tooltip>
  );
}
