/*
 * A fixed notice without props or state, which EnginePreviewPanel shows in its 'absent' phase
 * while the toolbar and the stage are hidden. The panel's browser test finds it by its heading, so
 * the two texts must change together.
 */
import styles from './EngineAbsent.module.css';

/** In place of the preview on a machine without the engine. */
export function EngineAbsent() {
  return (
    <div className={styles.notice}>
      <h2 className={styles.heading}>Engine preview unavailable</h2>
      <p className={styles.text}>
        Engine preview runs the real SDK renderer inside Studio, so you see what the device will
        draw without sending anything to a phone. It renders through the desktop native engine,
        which is only present in the packaged Studio app.
      </p>
      <code className={styles.command}>tools/install-kelvra-studio.sh</code>
      <p className={styles.note}>Build and launch the desktop app, then open the preview there.</p>
    </div>
  );
}
