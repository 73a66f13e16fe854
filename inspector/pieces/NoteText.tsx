/*
 * Sets its children in one paragraph with the shared note style.
 */
import type { ReactNode } from 'react';
import styles from './pieces.module.css';

export function NoteText({ children }: { readonly children: ReactNode }) {
  return <p className={styles.note}>{children}</p>;
}
