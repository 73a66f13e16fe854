import type { ReactNode } from 'react';
import styles from './pieces.module.css';

/** The column that an editor stands in. */
export function InspectorBody({ children }: { readonly children: ReactNode }) {
  return <div className={styles.body}>{children}</div>;
}
