/*
 * Shows the running progress task as a card in the files panel, with its label, percentage and
 * bar. It reads the shared task store, so any import that reports stages there appears here.
 */
import { Button } from '../../ui/controls/Button';
import { ProgressBar } from '../../ui/controls/ProgressBar';
import { useTaskProgressStore } from '../../ui/notices/taskProgress';
import styles from './FilesPanel.module.css';
import { filesUnavailableNotes } from './fileTexts';

/** The file that is being converted, if any. */
export function ComingIn() {
  const stage = useTaskProgressStore((store) => store.stage);
  // No stage means no running task, and the whole section disappears.
  if (!stage) return null;
  // pct is a fraction: 0.55 shows as 55%.
  const percent = Math.round(stage.pct * 100);
  return (
    <section aria-label="Coming in" className={styles.section}>
      <div className={styles.sectionTitle}>
        <h3>Coming in</h3>
      </div>
      <div className={styles.card}>
        <div className={styles.headline}>
          <b>{stage.label}</b>
          <span>{percent}%</span>
        </div>
        <ProgressBar label={stage.title} percent={percent} smallest={0} />
        <p className={styles.note}>{stage.title}</p>
        <Button disabled disabledReason={filesUnavailableNotes.stop}>
          Stop
        </Button>
      </div>
    </section>
  );
}
