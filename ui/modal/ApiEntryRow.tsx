/*
 * Lays out a signature as code with an optional badge and tag beside it and a note below; what
 * isn't given leaves no element behind.
 */
import type { ReactNode } from 'react';
import styles from './ApiEntryRow.module.css';
import { ToneBadge } from './ToneBadge';

interface ApiEntryRowProps {
  readonly signature: string;
  readonly note?: ReactNode;
  /**
   * Free content, whereas badge is plain text that the row itself wraps in a ToneBadge of the gate
   * tone.
   */
  readonly tag?: ReactNode;
  /** Names a requirement that the entry has. */
  readonly badge?: string;
}

/** One entry of an author-facing API. */
export function ApiEntryRow({ signature, note, tag, badge }: ApiEntryRowProps) {
  return (
    <div className={styles.entry}>
      <div className={styles.head}>
        <code className={styles.signature}>{signature}</code>
        {badge && <ToneBadge tone="gate">{badge}</ToneBadge>}
        {tag && <span className={styles.tag}>{tag}</span>}
      </div>
      {note && <p className={styles.note}>{note}</p>}
    </div>
  );
}
