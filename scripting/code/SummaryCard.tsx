import styles from './CodePanel.module.css';

interface SummaryCardProps {
  readonly title: string;
  readonly detail: string;
}

/** Tells, and leads nowhere. */
export function SummaryCard({ title, detail }: SummaryCardProps) {
  return (
    <div className={styles.summary}>
      <b>{title}</b>
      <p className={styles.note}>{detail}</p>
    </div>
  );
}
