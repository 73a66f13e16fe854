/*
 * Gives the sections of the panel one frame, a header with title, tag, note and action followed by
 * the content, and one paragraph style for notes.
 */
import { type ReactNode, useId } from 'react';
import styles from './CodePanel.module.css';

interface PanelSectionProps {
  readonly title: string;
  readonly tag?: ReactNode;
  readonly note?: string;
  readonly action?: ReactNode;
  readonly children: ReactNode;
}

export function PanelSection({ title, tag, note, action, children }: PanelSectionProps) {
  // Generated for each instance, so that several sections on one page take their accessible names
  // from their own headings.
  const titleId = useId();
  return (
    <section aria-labelledby={titleId} className={styles.section}>
      <header className={styles.header}>
        <h2 id={titleId} className={styles.title}>
          {title}
        </h2>
        {tag}
        <span className={styles.headerNote}>{note}</span>
        {action}
      </header>
      {children}
    </section>
  );
}

export function PanelNote({ children }: { readonly children: ReactNode }) {
  return <p className={styles.note}>{children}</p>;
}
