import type { ReactNode } from 'react';
import { useRovingRows } from '../../ui/controls/rovingRows';
import styles from './CodePanel.module.css';

interface RowListProps<Item> {
  readonly label: string;
  readonly items: readonly Item[];
  /** Draws a row, whose `choose` runs before the row's own action. */
  readonly children: (item: Item, isTabStop: boolean, choose: () => void) => ReactNode;
}

/** A list with one tab stop; what opens under a row keeps its own keys. */
export function RowList<Item>({ label, items, children }: RowListProps<Item>) {
  const { tabStop, setTabStop, handleKey } = useRovingRows({ count: items.length });
  return (
    <div
      role="listbox"
      aria-label={label}
      className={styles.list}
      onKeyDown={(event) => {
        if ((event.target as Element).getAttribute('role') === 'option') handleKey(event);
      }}
    >
      {items.map((item, index) => children(item, index === tabStop, () => setTabStop(index)))}
    </div>
  );
}
