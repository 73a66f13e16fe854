/*
 * Shows a coloured dot and a text, and on request a lock with a fixed sentence about where the
 * setting comes from.
 */
import type { ReactNode } from 'react';
import styles from './ContextRow.module.css';
import { LockIcon } from './dialogIcons';

interface ContextRowProps {
  /**
   * Any CSS background value, such as var(--t-beauty); it goes straight into the style.
   */
  readonly dot: string;
  readonly children: ReactNode;
  readonly locked?: boolean;
}

/** Reminds the author where in the filter the dialog is at work. */
export function ContextRow({ dot, children, locked = false }: ContextRowProps) {
  return (
    <div className={styles.row}>
      <span className={styles.dot} style={{ background: dot }} />
      <span className={styles.text}>{children}</span>
      {locked && (
        <span className={styles.lock}>
          <LockIcon />
          set by the layer you opened this from
        </span>
      )}
    </div>
  );
}
