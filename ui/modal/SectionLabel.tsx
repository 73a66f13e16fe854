/*
 * Captions a group of rows, with an optional remark beside it. The caption is a plain span, so it
 * adds no heading to the page's outline.
 */
import type { ReactNode } from 'react';
import styles from './SectionLabel.module.css';

interface SectionLabelProps {
  readonly children: ReactNode;
  readonly aside?: ReactNode;
}

export function SectionLabel({ children, aside }: SectionLabelProps) {
  return (
    <div className={styles.row}>
      <span className={styles.caption}>{children}</span>
      {aside && <span className={styles.aside}>{aside}</span>}
    </div>
  );
}
