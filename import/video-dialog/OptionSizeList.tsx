/*
 * Prints a row of labelled sizes and marks the active one, leaving `data-active` off the others
 * entirely, as React would otherwise write it out as "false".
 */
import styles from './OptionSizeList.module.css';
import { formatByteSize } from './videoImportPlan';

interface OptionSize {
  readonly key: string;
  readonly label: string;
  /** Null while unknown. */
  readonly bytes: number | null;
  readonly active: boolean;
}

interface OptionSizeListProps {
  readonly measuring: boolean;
  readonly entries: readonly OptionSize[];
}

/** What each choice of a row would cost. */
export function OptionSizeList({ measuring, entries }: OptionSizeListProps) {
  // A known size stays visible during a new measurement; only unknown ones tell pending from
  // unavailable.
  const sizeOf = (bytes: number | null) => {
    if (bytes !== null) return formatByteSize(bytes);
    return measuring ? '…' : '—';
  };
  return (
    <div className={styles.list}>
      {entries.map(({ key, label, bytes, active }) => (
        <span key={key} data-active={active || undefined} className={styles.entry}>
          {label} {sizeOf(bytes)}
        </span>
      ))}
    </div>
  );
}
