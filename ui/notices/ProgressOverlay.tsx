import styles from './ProgressOverlay.module.css';
import { useTaskProgressStore } from './taskProgress';

/** Covers the window while a long task runs. */
export function ProgressOverlay() {
  const stage = useTaskProgressStore((store) => store.stage);
  if (!stage) return null;
  const percent = Math.round(Math.min(Math.max(stage.pct, 0), 1) * 100);
  return (
    // The veil is dark in every theme, so what lies on it always takes the dark one.
    <div
      role="status"
      aria-live="polite"
      data-kelvra-overlay
      data-theme="dark"
      className={styles.veil}
    >
      <span className={styles.ring} />
      <p className={styles.title}>{stage.title}</p>
      <p className={styles.label}>{stage.label}…</p>
      <div className={styles.track}>
        <div className={styles.fill} style={{ width: `${percent}%` }} />
      </div>
    </div>
  );
}
