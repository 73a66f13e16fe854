/*
 * Provides the frame for a group of beauty controls, with a titled caption above them, and a small
 * paragraph for notes.
 */
import { type ReactNode, useId } from 'react';
import styles from './BeautyPanel.module.css';

interface BeautySectionProps {
  readonly title: string;
  /** The manifest keys that the section edits. */
  readonly keys?: string;
  /**
   * Sits in the caption beside the title, such as a button that clears the section.
   */
  readonly action?: ReactNode;
  readonly children: ReactNode;
}

export function BeautySection({ title, keys, action, children }: BeautySectionProps) {
  // A generated id ties the section to its heading, so sections with equal titles don't clash.
  const titleId = useId();
  return (
    <section aria-labelledby={titleId} className={styles.section}>
      <div className={styles.caption}>
        <div className={styles.captionTexts}>
          <h3 id={titleId} className={styles.sectionTitle}>
            {title}
          </h3>
          {keys && <span className={styles.keys}>{keys}</span>}
        </div>
        {action}
      </div>
      {children}
    </section>
  );
}

export function BeautyNote({ children }: { readonly children: ReactNode }) {
  return <p className={styles.note}>{children}</p>;
}
