/*
 * Draws a tick, a label and an optional note in the styles that CheckboxRow uses too, but with no
 * input behind them, so the row takes no focus and reports no change.
 */
import type { ReactNode } from 'react';
import styles from './ChoiceRows.module.css';
import { CheckIcon } from './dialogIcons';

interface AlwaysIncludedRowProps {
  readonly label: ReactNode;
  readonly note?: ReactNode;
}

/** Stands among checkbox rows for what can't be left out. */
export function AlwaysIncludedRow({ label, note }: AlwaysIncludedRowProps) {
  return (
    <div className={styles.includedRow}>
      <span className={styles.mark}>
        <CheckIcon />
      </span>
      <span className={styles.content}>
        <span className={styles.label}>{label}</span>
        {note && <span className={styles.note}>{note}</span>}
      </span>
    </div>
  );
}
