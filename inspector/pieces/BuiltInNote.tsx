import type { ReactNode } from 'react';
import { StatusPill } from '../../ui/controls/StatusPill';
import { NoteText } from './NoteText';
import styles from './pieces.module.css';

/** Something that the runtime decides and that has no setting. */
export function BuiltInNote({ children }: { readonly children: ReactNode }) {
  return (
    <div className={styles.box}>
      <StatusPill shape="tag">Built in</StatusPill>
      <NoteText>{children}</NoteText>
    </div>
  );
}
