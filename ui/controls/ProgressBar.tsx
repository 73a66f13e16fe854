/*
 * Draws a bar that is at least the smallest width but announces the true figure: with smallest 3,
 * zero per cent fills 3% and reads as 0.
 */
import styles from './ProgressBar.module.css';

interface ProgressBarProps {
  readonly label: string;
  readonly percent: number;
  /** What shows at least, in percent. */
  readonly smallest: number;
}

export function ProgressBar({ label, percent, smallest }: ProgressBarProps) {
  return (
    <div role="progressbar" aria-label={label} aria-valuenow={percent} className={styles.track}>
      <div className={styles.bar} style={{ width: `${Math.max(percent, smallest)}%` }} />
    </div>
  );
}
