import styles from './ShareBar.module.css';

interface ShareBarProps {
  readonly value: number;
  /** What fills the whole track. */
  readonly scale: number;
  readonly colour?: string;
}

/** A bar beside its figure; even a tiny share stays visible. */
export function ShareBar({ value, scale, colour = 'var(--accent)' }: ShareBarProps) {
  const percent = scale > 0 ? Math.max(2, Math.round((value / scale) * 100)) : 0;
  return (
    <span aria-hidden className={styles.track}>
      <span className={styles.bar} style={{ width: `${percent}%`, background: colour }} />
    </span>
  );
}
