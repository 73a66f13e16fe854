/*
 * Frames one tool's settings as a titled section with a tag beside the heading; the title is also
 * the section's accessible name, and a caller that gives no tag gets the default text.
 */
import type { ReactNode } from 'react';
import { StatusPill } from '../../../ui/controls/StatusPill';
import styles from './MaskInspector.module.css';

interface MaskToolSectionProps {
  readonly title: string;
  readonly tag?: string;
  readonly children: ReactNode;
}

export function MaskToolSection({ title, tag = 'In the revamp', children }: MaskToolSectionProps) {
  return (
    <section aria-label={title} className={styles.section}>
      <header className={styles.sectionHead}>
        <h3 className={styles.sectionTitle}>{title}</h3>
        <StatusPill shape="tag">{tag}</StatusPill>
      </header>
      {children}
    </section>
  );
}
