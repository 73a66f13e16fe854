import type { ReactNode } from 'react';
import styles from './Block.module.css';

interface BlockProps {
  readonly title: string;
  readonly note?: string;
  /** Buttons at the end of the title's line. */
  readonly tools?: ReactNode;
  readonly children: ReactNode;
}

/** A titled part of the Home section. */
export function Block({ title, note, tools, children }: BlockProps) {
  return (
    <div className={styles.block}>
      <header className={styles.header}>
        <h2 className={styles.title}>{title}</h2>
        {note && <p className={styles.note}>{note}</p>}
        {tools && <div className={styles.tools}>{tools}</div>}
      </header>
      {children}
    </div>
  );
}
