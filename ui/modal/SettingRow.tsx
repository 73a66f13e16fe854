import type { ReactNode } from 'react';
import styles from './SettingRow.module.css';

interface SettingRowProps {
  readonly label: string;
  readonly children: ReactNode;
  /** Under the control: what the choice means, or costs. */
  readonly note?: ReactNode;
}

/** One question of a dialog: its label on the left, the control beside it. */
export function SettingRow({ label, children, note }: SettingRowProps) {
  return (
    <div className={styles.row}>
      <span className={styles.label}>{label}</span>
      <div className={styles.control}>{children}</div>
      {note && <div className={styles.note}>{note}</div>}
    </div>
  );
}
