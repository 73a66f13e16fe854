/*
 * Draws one row with a name, a bar and a figure. The figure comes ready formatted, so callers
 * choose the unit, while value and scale must share one unit for the bar to be right.
 */
import styles from './LiveTiming.module.css';
import { ShareBar } from './ShareBar';

interface TimingBarProps {
  readonly label: string;
  readonly value: number;
  readonly scale: number;
  readonly figure: string;
}

export function TimingBar({ label, value, scale, figure }: TimingBarProps) {
  return (
    <div className={styles.timing}>
      <span className={styles.name} title={label}>
        {label}
      </span>
      <ShareBar value={value} scale={scale} />
      <span className={styles.figure}>{figure}</span>
    </div>
  );
}
