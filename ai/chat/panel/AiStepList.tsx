/*
 * Lists the finished steps of a reply, each marked as done or failed, and adds a moving bar and a
 * waiting line while the reply is still running. The waiting line is shared with the indicator
 * that stands in before there is any text or step.
 */
import { classNames } from '../../../ui/controls/classNames';
import { Spinner } from '../../../ui/controls/Spinner';
import { isFailedStep } from '../describeToolStep';
import styles from './AiMessages.module.css';
import { groupRepeatedSteps } from './groupRepeatedSteps';

interface AiStepListProps {
  readonly steps: readonly string[];
  readonly running: boolean;
}

/** What the model has done for one reply. */
export function AiStepList({ steps, running }: AiStepListProps) {
  // Steps A, A, B give two lines, "A ×2" and "B". Steps added at the end leave earlier groups at
  // their index, so the index can serve as key.
  return (
    <div className={classNames(styles.steps, running && styles.running)}>
      {running && <div aria-hidden className={styles.bar} />}
      <ul>
        {groupRepeatedSteps(steps).map(({ label, count }, index) => (
          <li key={index} className={styles.step} data-failed={isFailedStep(label) || undefined}>
            <span aria-hidden className={styles.mark}>
              {isFailedStep(label) ? '✕' : '✓'}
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
