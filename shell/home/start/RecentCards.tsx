/*
 * Draws recent projects as clickable cards, in the order given. It holds no state and neither
 * filters nor shortens `rows`, so the caller decides what is shown; a click passes the project's
 * path to `onOpen`.
 */
import { relativeTimeLower } from '../homeTexts';
import type { RecentProjectRow } from '../projects/recentProjectRows';
import { Thumbnail } from '../Thumbnail';
import styles from './RecentCards.module.css';

interface RecentCardsProps {
  readonly rows: readonly RecentProjectRow[];
  /**
   * The single moment against which each card's `lastOpened` is put into words.
   */
  readonly now: number;
  readonly onOpen: (path: string) => void;
}

export function RecentCards({ rows, now, onOpen }: RecentCardsProps) {
  return (
    <div className={styles.cards}>
      {rows.map(({ path, name, lastOpened, facts }) => (
        <button key={path} type="button" className={styles.card} onClick={() => onOpen(path)}>
          <Thumbnail kind={facts.contents.kinds[0]} className={styles.thumbnail} />
          <span title={name} className={styles.name}>
            {name}
          </span>
          <span className={styles.note}>
            {facts.contents.label} · {relativeTimeLower(lastOpened, now)}
          </span>
        </button>
      ))}
    </div>
  );
}
