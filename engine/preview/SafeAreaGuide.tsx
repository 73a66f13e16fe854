/*
 * Draws a labelled box over the running picture while the source's safe area option is on.
 */
import { usePreviewSource } from '../previewSource';
import type { FrameSize } from '../useEnginePreview';
import styles from './SafeAreaGuide.module.css';
import { safeAreaOf } from './safeArea';

/** Marks what every target aspect keeps. */
export function SafeAreaGuide({ frame }: { readonly frame: FrameSize }) {
  const isShown = usePreviewSource((source) => source.safeArea);
  if (!isShown) return null;
  // Shares of the frame, not pixels: a width of 0.75 becomes 75%, so the guide scales with the
  // panel.
  const { width, height } = safeAreaOf(frame);
  return (
    <div className={styles.frame}>
      <div className={styles.area} style={{ width: `${width * 100}%`, height: `${height * 100}%` }}>
        <span className={styles.label}>safe area</span>
      </div>
    </div>
  );
}
