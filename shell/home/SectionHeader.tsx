import type { ReactNode } from 'react';
import styles from './SectionHeader.module.css';

interface SectionHeaderProps {
  readonly title: string;
  readonly titleId: string;
  readonly lead: ReactNode;
  readonly children?: ReactNode;
}

/** Title of a home section, with its search field and its main actions beside it. */
export function SectionHeader({ title, titleId, lead, children }: SectionHeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.words}>
        <h1 id={titleId} className={styles.title}>
          {title}
        </h1>
        <p className={styles.lead}>{lead}</p>
      </div>
      {children}
    </header>
  );
}
