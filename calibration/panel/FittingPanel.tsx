/*
 * Lays out a fitting tool, with the view first and the titled panel after it, and supplies the
 * pieces of text that go into such a panel. These components hold no state; what they show comes
 * from their props.
 */
import type { ReactNode } from 'react';
import styles from './FittingPanel.module.css';

interface FittingToolProps {
  readonly title: string;
  readonly view: ReactNode;
  readonly children: ReactNode;
}

/** A window with a 3D view and the controls beside it. */
export const FittingTool = ({ title, view, children }: FittingToolProps) => (
  <main data-theme="dark" className={styles.tool}>
    {view}
    <section aria-label={title} className={styles.panel}>
      <h1 className={styles.title}>{title}</h1>
      {children}
    </section>
  </main>
);

export const Hint = ({ children }: { readonly children: ReactNode }) => (
  <p className={styles.hint}>{children}</p>
);

export const Banner = ({ children }: { readonly children: ReactNode }) => (
  <p className={styles.banner}>{children}</p>
);

/**
 * The status role lets screen readers announce a new text without moving the focus.
 */
export const Status = ({ children }: { readonly children: ReactNode }) => (
  <p role="status" className={styles.status}>
    {children}
  </p>
);
