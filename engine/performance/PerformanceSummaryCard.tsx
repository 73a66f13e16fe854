/*
 * Shows one resource of the verdict with its level and value. The non-breaking space keeps a
 * number and its MB on one line; other values pass through unchanged.
 */
import { LevelTag } from './LevelTag';
import styles from './PerformanceSummaryCard.module.css';
import type { ResourceSummary } from './performanceVerdict';

export function PerformanceSummaryCard({ row }: { readonly row: ResourceSummary }) {
  return (
    <div className={styles.card}>
      <div className={styles.head}>
        <h3 className={styles.label}>{row.label}</h3>
        <LevelTag level={row.level} />
      </div>
      <p className={styles.value}>{row.value.replace(' MB', '\u00a0MB')}</p>
    </div>
  );
}
