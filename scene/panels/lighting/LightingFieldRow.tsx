/*
 * Lays out one labelled row of the lighting panel: the label, then the control given as children,
 * then the note if it has text.
 */
import type { ReactNode } from 'react';
import styles from './LightingEditor.module.css';

interface LightingFieldRowProps {
  readonly label: string;
  readonly note?: string;
  readonly children: ReactNode;
}

export const LightingFieldRow = ({ label, note, children }: LightingFieldRowProps) => (
  <div className={styles.row}>
    <span className={styles.label}>{label}</span>
    {children}
    {note && <p className={styles.note}>{note}</p>}
  </div>
);
