/*
 * Frames a block of the performance page with a heading, an optional note and an optional control.
 * The title also names the section for assistive technology, so it should tell the sections on the
 * page apart.
 */
import type { ReactNode } from 'react';
import styles from './PerformanceSection.module.css';

interface PerformanceSectionProps {
  readonly title: string;
  readonly note?: string;
  /** At the right of the heading. */
  readonly control?: ReactNode;
  readonly children: ReactNode;
}

export function PerformanceSection({ title, note, control, children }: PerformanceSectionProps) {
  return (
    <section aria-label={title} className={styles.section}>
      <header className={styles.header}>
        <h3 className={styles.title}>{title}</h3>
        {note && <p className={styles.note}>{note}</p>}
        {control}
      </header>
      {children}
    </section>
  );
}
