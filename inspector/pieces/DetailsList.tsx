/*
 * Shows labelled values as a description list, with each value repeated in full as its tooltip.
 */
import styles from './pieces.module.css';

interface DetailsListProps {
  /**
   * Labels must be unique, as they are the React keys.
   */
  readonly rows: readonly { readonly label: string; readonly value: string }[];
}

export function DetailsList({ rows }: DetailsListProps) {
  return (
    <dl className={styles.details}>
      {rows.map(({ label, value }) => (
        <div key={label} className={styles.detailRow}>
          <dt>{label}</dt>
          <dd title={value}>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
