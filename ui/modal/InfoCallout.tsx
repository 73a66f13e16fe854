/*
 * Shows a hint with an icon in the callout frame that ErrorCallout shares, but without the alert
 * role.
 */
import type { ReactNode } from 'react';
import styles from './Callout.module.css';
import { InfoIcon } from './dialogIcons';

export function InfoCallout({ children }: { readonly children: ReactNode }) {
  return (
    <div className={styles.callout}>
      <InfoIcon className={styles.icon} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
