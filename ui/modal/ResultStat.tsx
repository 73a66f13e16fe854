/*
 * Shows label, value and note as one figure, and offers a wrapper that holds several of them.
 */
import type { ReactNode } from 'react';
import styles from './ResultStat.module.css';

interface ResultStatProps {
  readonly label: string;
  readonly value: string;
  /**
   * Text only, as it also fills the title attribute, which shows the whole note on hover.
   */
  readonly note: string;
}

/** One figure of what a dialog's choices come to. */
export function ResultStat({ label, value, note }: ResultStatProps) {
  return (
    <div className={styles.stat}>
      <span className={styles.label}>{label}</span>
      <span className={styles.value}>{value}</span>
      <span className={styles.note} title={note}>
        {note}
      </span>
    </div>
  );
}

export function ResultStats({ children }: { readonly children: ReactNode }) {
  return <div className={styles.stats}>{children}</div>;
}
