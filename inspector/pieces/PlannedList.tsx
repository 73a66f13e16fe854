/*
 * Shows a titled box with a tag, one entry per item with its detail as a note, and a closing
 * reason where one is given.
 */
import { StatusPill } from '../../ui/controls/StatusPill';
import { NoteText } from './NoteText';
import styles from './pieces.module.css';

interface PlannedListProps {
  readonly title: string;
  readonly pill?: string;
  /**
   * Titles serve as React keys, so no two items may share one.
   */
  readonly items: readonly { readonly title: string; readonly detail: string }[];
  /**
   * Left out or empty, it adds no closing note.
   */
  readonly why?: string;
}

/** Settings that the runtime does not support. */
export function PlannedList({ title, pill = 'Planned', items, why }: PlannedListProps) {
  return (
    <div className={styles.box}>
      <div className={styles.boxTitle}>
        <span>{title}</span>
        <StatusPill shape="tag">{pill}</StatusPill>
      </div>
      {items.map((item) => (
        <div key={item.title}>
          <div className={styles.itemTitle}>{item.title}</div>
          <NoteText>{item.detail}</NoteText>
        </div>
      ))}
      {why && <NoteText>{why}</NoteText>}
    </div>
  );
}
