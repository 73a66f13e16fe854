/*
 * Lists the warnings of the verdict in the order given, each with its level, cause, effect and a
 * suggestion. The project itself is needed just for the export check, whose outcome decides the
 * closing note.
 */
import type { ProjectRecord } from '../../document/projectRecord';
import { LevelTag } from './LevelTag';
import { warningColour } from './levelDisplay';
import { PerformanceSection } from './PerformanceSection';
import styles from './PerformanceWarnings.module.css';
import type { PerformanceWarning } from './performanceVerdict';
import { useExportCheck } from './useExportCheck';

interface PerformanceWarningsProps extends Pick<ProjectRecord, 'manifest' | 'assets'> {
  readonly warnings: readonly PerformanceWarning[];
}

/**
 * The cause serves as the React key, so two warnings in one list must not share the same cause.
 */
export function PerformanceWarnings({ warnings, ...project }: PerformanceWarningsProps) {
  // The closing note promises that export works, so it is dropped as soon as the check reports a
  // refusal.
  const { refusal } = useExportCheck(project);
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
      {!refusal && (
        <p className={styles.note}>
          Suggestions only — you can always export and upload the filter as it is.
        </p>
      )}
    </PerformanceSection>
  );
}
