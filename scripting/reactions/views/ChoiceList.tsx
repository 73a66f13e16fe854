/*
 * Draws a list of choices in which picking a row answers at once, with no separate confirm button.
 * The parent supplies the rows and gets back the position of the one chosen. Focus starts on one
 * row, and useRovingRows then handles the keys and says which row the Tab key reaches.
 */
import { classNames } from '../../../ui/controls/classNames';
import { ListRow } from '../../../ui/controls/ListRow';
import { useRovingRows } from '../../../ui/controls/rovingRows';
import { StatusPill } from '../../../ui/controls/StatusPill';
import styles from './AddReactionSheet.module.css';

interface Choice {
  /**
   * Serves as the React key, so it has to be unique within one list.
   */
  readonly id: string;
  readonly title: string;
  readonly body?: string;
  readonly tag: string;
  readonly chip?: string;
  /**
   * Only changes the look of the tag.
   */
  readonly isAccented?: boolean;
  /** The body tells why. */
  readonly isBlocked?: boolean;
}

interface ChoiceListProps {
  /**
   * Read out as the name of the listbox; it isn't drawn on screen.
   */
  readonly label: string;
  readonly choices: readonly Choice[];
  /** The row that has the focus at first. */
  readonly startAt?: number;
  /**
   * Receives the position in choices, not the id, so the caller must look it up in the same order
   * it passed in.
   */
  readonly onChoose: (index: number) => void;
}

/**
 * Defined outside the component so that its identity stays the same. React calls a new ref
 * function after each render, and an inline one would pull the focus back to the first row every
 * time. It is also called with null when the row goes away.
 */
const takeFocus = (row: HTMLElement | null) => row?.focus();

/** One step of a dialog: choosing a row is the answer. */
export function ChoiceList({ label, choices, startAt = 0, onChoose }: ChoiceListProps) {
  // The same startAt sets both the tab stop here and the row that takes the focus below, so that
  // the arrow keys go on from the focused row. A disabled row repeats its body as a tooltip, which
  // keeps the reason readable in full.
  const { tabStop, handleKey } = useRovingRows({ count: choices.length, initial: startAt });
  return (
    <div role="listbox" aria-label={label} className={styles.list} onKeyDown={handleKey}>
      {choices.map(({ id, title, body, tag, chip, isAccented, isBlocked }, index) => (
        <ListRow
          key={id}
          ref={index === startAt ? takeFocus : undefined}
          tabbable={index === tabStop}
          chip={chip}
          disabled={isBlocked}
          title={isBlocked ? body : undefined}
          label={
            <span className={styles.choice}>
              {title}
              {body && <span className={styles.note}>{body}</span>}
            </span>
          }
          trailing={
            tag && (
              <StatusPill shape="tag" className={classNames(isAccented && styles.accented)}>
                {tag}
              </StatusPill>
            )
          }
          onSelect={() => onChoose(index)}
        />
      ))}
    </div>
  );
}
