import { LevelTag } from './LevelTag';
import { warningColour } from './levelDisplay';
import { PerformanceSection } from './PerformanceSection';
import styles from './PerformanceWarnings.module.css';
import type { PerformanceWarning } from './performanceVerdict';

interface PerformanceWarningsProps {
  readonly warnings: readonly PerformanceWarning[];
}

export function PerformanceWarnings({ warnings }: PerformanceWarningsProps) {
  return (
    <PerformanceSection title="What to look at">
      <ul className={styles.list}>
        {warnings.map(({ level, cause, impact, recommendation }) => (
          <li key={cause} className={styles.card} style={{ borderLeftColor: warningColour(level) }}>
            <LevelTag level={level} />
            <p className={styles.cause}>{cause}</p>
            <p className={styles.text}>{impact}</p>
            <p className={styles.text}>Try: {recommendation}</p>
          </li>
        ))}
      </ul>
      <p className={styles.note}>
        Suggestions only — you can always export and upload the filter as it is.
      </p>
    </PerformanceSection>
  );
}
