/*
 * Shows rows as a listbox and keeps no selection of its own: the owner passes the chosen value in,
 * and selecting a row hands that row's value back.
 */
import { ListRow } from '../../ui/controls/ListRow';
import { useRovingRows } from '../../ui/controls/rovingRows';
import styles from './InspectorList.module.css';

interface InspectorListProps {
  readonly label: string;
  readonly rows: readonly {
    readonly value: string;
    readonly label: string;
    readonly secondary: string;
  }[];
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
}

/** A choice among the parts of a layer, whose settings stand below it. */
export function InspectorList({ label, rows, value, onChange }: InspectorListProps) {
  const { handleKey } = useRovingRows({ count: rows.length });
  // This is -1 when no row has the value. Then no row is selected, and Math.max(-1, 0) makes row 0
  // the tabbable one.
  const selected = rows.findIndex((row) => row.value === value);
  return (
    <div role="listbox" aria-label={label} className={styles.list} onKeyDown={handleKey}>
      {rows.map((row, index) => (
        <ListRow
          key={row.value}
          label={row.label}
          secondary={row.secondary}
          selected={index === selected}
          tabbable={index === Math.max(selected, 0)}
          onSelect={() => onChange(row.value)}
        />
      ))}
    </div>
  );
}
