/*
 * Draws a score as a filled bar and, when a range is given, marks its two ends on the same scale.
 */
import type { ScoreRange } from './blendshapeClip';
import styles from './ScoreBar.module.css';

interface ScoreBarProps {
  readonly value: number;
  /**
   * Left out, no inline background is set and the stylesheet decides.
   */
  readonly colour?: string;
  readonly range?: ScoreRange;
}

/**
 * Holds the value within the bar before turning it into a CSS length: 0.4 gives 40%, 1.3 gives
 * 100% and -0.2 gives 0%.
 */
const percent = (value: number) => `${Math.min(Math.max(value, 0), 1) * 100}%`;

/** A value from 0 to 1, with marks for the least and the most that a take reaches. */
export function ScoreBar({ value, colour, range }: ScoreBarProps) {
  return (
    <span className={styles.bar}>
      <span className={styles.fill} style={{ width: percent(value), background: colour }} />
      {range && (
        <>
          <span
            title={`min ${range.min.toFixed(3)}`}
            className={styles.min}
            style={{ left: percent(range.min) }}
          />
          <span
            title={`max ${range.max.toFixed(3)}`}
            className={styles.max}
            style={{ left: percent(range.max) }}
          />
        </>
      )}
    </span>
  );
}
