/*
 * Draws the two kinds of boxed remark used beside trigger settings, a warning and a plain note.
 * Both share one layout, and the warning adds its own style and may swap its icon.
 */
import { Info, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { classNames } from '../../../ui/controls/classNames';
import { icon } from '../../../ui/icons/icon';
import styles from './Notes.module.css';

/**
 * Made once, outside the components: an icon component created during a render would be a new type
 * each time and remount.
 */
const NoteInfoIcon = icon(Info, 13);
const NoteWarningIcon = icon(TriangleAlert, 13);

interface NoteProps {
  readonly children: ReactNode;
}

interface WarningNoteProps extends NoteProps {
  /**
   * Replaces the triangle only; the warning style stays.
   */
  readonly icon?: ReturnType<typeof icon>;
}

/** Something that won't work as set, or costs more than it seems. */
export function WarningNote({ icon: NoteIcon = NoteWarningIcon, children }: WarningNoteProps) {
  return (
    <div className={classNames(styles.note, styles.warning)}>
      <NoteIcon className={styles.icon} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}

/** Something worth knowing. */
export function InfoNote({ children }: NoteProps) {
  return (
    <div className={styles.note}>
      <NoteInfoIcon className={styles.icon} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
