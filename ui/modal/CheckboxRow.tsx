/*
 * Puts label, note and badge together inside the label of one Checkbox, and passes the remaining
 * props on to it untouched.
 */
import type { ReactNode } from 'react';
import { Checkbox } from '../controls/Checkbox';
import styles from './ChoiceRows.module.css';

interface CheckboxRowProps {
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly label: ReactNode;
  readonly note?: ReactNode;
  /**
   * Shown as given, without a wrapper, so the caller brings a finished element such as a
   * ToneBadge.
   */
  readonly badge?: ReactNode;
  readonly disabled?: boolean;
}

/** A full-width checkbox with a note at the right. */
export function CheckboxRow({ label, note, badge, ...choice }: CheckboxRowProps) {
  return (
    <div className={styles.checkboxRow}>
      <Checkbox
        {...choice}
        label={
          <span className={styles.content}>
            <span className={styles.label}>{label}</span>
            {note && <span className={styles.note}>{note}</span>}
            {badge}
          </span>
        }
      />
    </div>
  );
}
