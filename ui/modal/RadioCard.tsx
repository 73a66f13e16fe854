import type { KeyboardEvent, ReactNode } from 'react';
import styles from './RadioCard.module.css';

interface RadioCardProps {
  readonly selected: boolean;
  readonly onSelect: () => void;
  /** Colour of a dot before the title. */
  readonly dot?: string;
  readonly title: ReactNode;
  readonly body?: ReactNode;
  /** Shared by the cards of one choice. */
  readonly name: string;
  /** Choosing leads on to something else, so arrow keys only move along the cards. */
  readonly leadsOn?: boolean;
}

/** One choice among a few that need a sentence each. */
export function RadioCard(props: RadioCardProps) {
  const { selected, onSelect, dot, title, body, name, leadsOn = false } = props;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native radio can't hold a title and a text.
    <button
      type="button"
      role="radio"
      aria-checked={selected}
      name={name}
      // One stop for the Tab key; those that lead on are passed like buttons.
      tabIndex={selected || leadsOn ? undefined : -1}
      className={styles.card}
      onClick={onSelect}
      onKeyDown={(event) => {
        const neighbour = focusNeighbour(event);
        if (!leadsOn) neighbour?.click();
      }}
    >
      {dot && <span className={styles.dot} style={{ background: dot }} />}
      <span className={styles.text}>
        <span className={styles.title}>{title}</span>
        {body && <span className={styles.body}>{body}</span>}
      </span>
    </button>
  );
}

const arrowSteps: Readonly<Record<string, number>> = {
  ArrowDown: 1,
  ArrowRight: 1,
  ArrowUp: -1,
  ArrowLeft: -1,
};

/** Arrow keys go round the cards of the same name, as in any radio group. */
function focusNeighbour(event: KeyboardEvent<HTMLButtonElement>): HTMLElement | undefined {
  const step = arrowSteps[event.key];
  if (!step) return undefined;
  event.preventDefault();
  const card = event.currentTarget;
  const group = card.closest('[role="radiogroup"], [role="dialog"]') ?? document;
  const cards = [...group.querySelectorAll<HTMLButtonElement>('button[role="radio"]')].filter(
    ({ name }) => name === card.name,
  );
  const next = cards[(cards.indexOf(card) + step + cards.length) % cards.length];
  next?.focus();
  return next;
}
