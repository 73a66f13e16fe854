import { StatusPill } from '../../../ui/controls/StatusPill';
import styles from './ProjectSize.module.css';
import type { RecentProjectRow } from './recentProjectRows';

/** Size of the package, or how far measuring it has come. */
export function ProjectSize({ row }: { readonly row: RecentProjectRow }) {
  if (row.status === 'ready') return <span className={styles.size}>{row.facts.size}</span>;
  if (row.status === 'error') return <StatusPill tone="error">Not measured</StatusPill>;
  return <StatusPill tone="accent">Measuring</StatusPill>;
}
