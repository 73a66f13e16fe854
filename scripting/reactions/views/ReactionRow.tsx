/*
 * Renders one reaction as a row of trigger, effect and owner, with a block of remarks below it
 * when there is something to say. The remarks gather what is wrong with the reaction, its notes
 * and the last failed attempt to open it, and the row points to them as its description. A row
 * that can be opened reports its entry through onOpen; the list above decides what happens and
 * sends a failure back as a prop.
 */
import { useId } from 'react';
import { classNames } from '../../../ui/controls/classNames';
import { ListRow } from '../../../ui/controls/ListRow';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { LockIcon } from '../../../ui/modal/dialogIcons';
import type { ReactionEntry } from '../reactionEntry';
import styles from './ReactionRow.module.css';
import { reactionKindColours, reactionKindTags } from './reactionKinds';

interface ReactionRowProps {
  readonly entry: ReactionEntry;
  /** Its place among all rows of the list. */
  readonly index: number;
  /**
   * Counts the rows of both groups, to match index, which also runs across them.
   */
  readonly count: number;
  /**
   * True for one row at a time, so that Tab enters the list once and the arrow keys do the rest.
   */
  readonly isTabStop: boolean;
  /** Why the last try to open it led nowhere. */
  readonly openFailure?: string;
  /**
   * Automatic rows never call this: they get no select handler at all.
   */
  readonly onOpen: (entry: ReactionEntry) => void;
}

export function ReactionRow(props: ReactionRowProps) {
  const { entry, index, count, isTabStop, openFailure, onOpen } = props;
  const { kind, trigger, effect, detail, owner, health, automatic, notes } = entry;
  const remarksId = useId();
  const colour = reactionKindColours[kind];
  // Health comes first, then the notes, then the failed opening. Empty strings are dropped, so a
  // healthy entry without notes or failure ends with no remarks, and both the block and the
  // reference to it disappear. A broken entry with one note that also failed to open shows three
  // paragraphs.
  const remarks = [...(health.ok ? [] : [health.reason]), ...notes, openFailure ?? ''].filter(
    (remark) => remark !== '',
  );
  return (
    <>
      <ListRow
        tabbable={isTabStop}
        posinset={index + 1}
        setsize={count}
        aria-describedby={remarks.length > 0 ? remarksId : undefined}
        title={automatic ? automaticHint : 'Open this reaction where it is configured.'}
        icon={<span aria-hidden className={styles.dot} style={{ background: colour }} />}
        label={
          <span className={styles.columns}>
            <span className={styles.cell}>{trigger}</span>
            <span className={styles.cell}>
              {effect}
              {detail && <span className={styles.detail}> · {detail}</span>}
            </span>
            <span className={classNames(styles.cell, styles.owner)}>{owner.label}</span>
          </span>
        }
        trailing={
          <>
            <StatusPill shape="tag" style={{ color: colour }} className={styles.tag}>
              {reactionKindTags[kind]}
            </StatusPill>
            <span className={classNames(styles.state, !health.ok && styles.broken)}>
              {automatic ? <LockIcon /> : health.ok ? 'Edit' : 'Needs fix'}
            </span>
          </>
        }
        onSelect={automatic ? undefined : () => onOpen(entry)}
      />
      {remarks.length > 0 && (
        <div
          role="presentation"
          id={remarksId}
          className={classNames(styles.remarks, (!health.ok || openFailure) && styles.bad)}
        >
          {remarks.map((remark) => (
            <p key={remark}>{remark}</p>
          ))}
        </div>
      )}
    </>
  );
}

/**
 * Declared below the component, which is fine because it is read only when a row renders, after
 * the module has run.
 */
const automaticHint =
  'Built in. The engine hides tracked content on its own; there is nothing to set.';
