/*
 * Draws the reactions as one listbox with two captioned groups, the configured ones before the
 * automatic ones. Both groups are cut from a single ordered array, so row positions, the tab stop
 * and the arrow keys share one numbering that runs on across the captions. Opening a row moves the
 * tab stop there and passes its owner to openReactionOwner; when that returns a falsy result, the
 * row gets a text that says why.
 */
import { useId, useState } from 'react';
import { useRovingRows } from '../../../ui/controls/rovingRows';
import { openReactionOwner } from '../openReactionOwner';
import type { ReactionEntry } from '../reactionEntry';
import { ReactionRow } from './ReactionRow';
import styles from './ReactionsPanel.module.css';

interface OpenFailure {
  readonly id: string;
  readonly reason: string;
}

interface ReactionListProps {
  readonly entries: readonly ReactionEntry[];
  /** Says what the list leaves out. */
  readonly note?: string;
}

/** What the author set up, then what the engine does by itself; the arrow keys take both as one. */
export function ReactionList({ entries, note }: ReactionListProps) {
  // Holds one failure at most: trying another row replaces or clears the text under the earlier
  // one.
  const [failure, setFailure] = useState<OpenFailure | null>(null);
  // Each half keeps the order it came in. Given A automatic, B set up and C automatic, rows is B,
  // A, C, and A has index 1.
  const rows = [
    ...entries.filter(({ automatic }) => !automatic),
    ...entries.filter(({ automatic }) => automatic),
  ];
  const { tabStop, setTabStop, handleKey } = useRovingRows({ count: rows.length });

  const open = (entry: ReactionEntry) => {
    // indexOf compares by identity, so the row has to hand back the very entry it was drawn from.
    setTabStop(rows.indexOf(entry));
    const { id, owner } = entry;
    const reason = `There is nothing to open for this one — ${owner.label} is not in this project’s files, so it cannot be selected.`;
    setFailure(openReactionOwner(owner, owner.label) ? null : { id, reason });
  };
  // Maps over all rows instead of a filtered copy, so that index stays the place in the whole
  // list. Rows of the other group leave false behind.
  const draw = (isAutomatic: boolean) =>
    rows.map(
      (entry, index) =>
        entry.automatic === isAutomatic && (
          <ReactionRow
            key={entry.id}
            entry={entry}
            index={index}
            count={rows.length}
            isTabStop={index === tabStop}
            openFailure={failure?.id === entry.id ? failure.reason : undefined}
            onOpen={open}
          />
        ),
    );

  return (
    <div className={styles.body}>
      <div role="listbox" aria-label="Reactions" onKeyDown={handleKey}>
        <ReactionGroup title="Reactions you set up" note="configured on the thing they belong to">
          {draw(false)}
        </ReactionGroup>
        <ReactionGroup
          title="Automatic tracking visibility"
          note="the engine does this — nothing to set"
        >
          {draw(true)}
        </ReactionGroup>
      </div>
      {note && <p className={styles.later}>{note}</p>}
      <p className={styles.later}>
        Later, a reaction will be able to start a timeline — Face lost → play “Face absent”. That
        needs the next SDK release.
      </p>
    </div>
  );
}

interface ReactionGroupProps {
  readonly title: string;
  readonly note: string;
  readonly children: readonly React.ReactNode[];
}

function ReactionGroup({ title, note, children }: ReactionGroupProps) {
  // Has to run before the early return, because React needs the same hooks in every render.
  const titleId = useId();
  // A group without rows still receives an array full of false, so its length says nothing; the
  // caption goes when no child is truthy.
  if (!children.some(Boolean)) return null;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options has no element of its own
    <div role="group" aria-labelledby={titleId} className={styles.group}>
      <div role="presentation" className={styles.groupCaption}>
        <span id={titleId} className={styles.groupTitle}>
          {title}
        </span>
        <span>{note}</span>
      </div>
      {children}
    </div>
  );
}
