import { Spinner } from '../../../ui/controls/Spinner';
import styles from './AiMessages.module.css';
import { groupRepeatedSteps } from './groupRepeatedSteps';

interface AiStepListProps {
  readonly steps: readonly string[];
  readonly running: boolean;
}

/** What the model has done for one reply. */
export function AiStepList({ steps, running }: AiStepListProps) {
  return (
    <div className={styles.steps}>
      {running && <div aria-hidden className={styles.bar} />}
      <ul>
        {groupRepeatedSteps(steps).map(({ label, count }, index) => (
          <li key={index} className={styles.step}>
            <span aria-hidden className={styles.mark}>
              ✓
            </span>
            <span>
              {label}
              {count > 1 && <span className={styles.count}> ×{count}</span>}
            </span>
          </li>
        ))}
      </ul>
      {running && <Waiting>Working…</Waiting>}
    </div>
  );
}

export const ThinkingIndicator = () => <Waiting>Thinking…</Waiting>;

function Waiting({ children }: { readonly children: string }) {
  return (
    <p className={styles.waiting}>
      <Spinner />
      {children}
    </p>
  );
}
