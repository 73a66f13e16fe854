import styles from './Skeleton.module.css';

export interface SkeletonProps {
  /** One bar for each, in per cent. */
  readonly widths?: readonly number[];
  readonly label?: string;
}

const threeLines = [70, 100, 45];

/** Grey bars where content is about to appear. */
export function Skeleton({ widths = threeLines, label = 'Loading' }: SkeletonProps) {
  return (
    <div role="status" aria-busy aria-label={label} className={styles.column}>
      {widths.map((width, place) => (
        <span key={place} aria-hidden className={styles.bar} style={{ width: `${width}%` }} />
      ))}
    </div>
  );
}
