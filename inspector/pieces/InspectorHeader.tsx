import type { ReactNode } from 'react';
import styles from './pieces.module.css';

interface InspectorHeaderProps {
  readonly title: string;
  /** A file, a size or the like; its whole text is the tooltip. */
  readonly detail?: string;
  readonly action?: ReactNode;
}

export function InspectorHeader({ title, detail, action }: InspectorHeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.headings}>
        <h2 className={styles.title}>{title}</h2>
        {detail && (
          <p className={styles.detail} title={detail}>
            {detail}
          </p>
        )}
      </div>
      {action}
    </header>
  );
}
