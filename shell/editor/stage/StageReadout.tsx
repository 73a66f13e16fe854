/*
 * Shows a short line of figures about the preview and the project. The engine's rate is preferred
 * while it runs and reports one; otherwise the page's own rate from useFrameRate stands in.
 * Unknown figures are dropped, and with none left nothing is drawn.
 */
import { pluralize } from '../../../base/pluralize';
import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import styles from './Stage.module.css';
import { useFrameRate } from './useFrameRate';

/** Frame rate and number of files, as far as they are known. */
export function StageReadout() {
  const pageRate = useFrameRate();
  const assetCount = useProjectStore(({ project }) => project?.assets.length);
  const engineRate = useEnginePreview(({ running, stats }) =>
    running && stats && stats.fps > 0 ? stats.fps : undefined,
  );
  // Tied to the same condition as the rate, so a frame time such as 4.26, shown as "4.3 ms", never
  // stands beside the page's own rate.
  const frameTime = useEnginePreview(({ running, stats }) =>
    running && stats && stats.fps > 0 ? stats.frame?.toFixed(1) : undefined,
  );
  const rate = engineRate ?? pageRate;
  const parts = [
    rate === undefined ? undefined : `${rate} fps`,
    frameTime && `${frameTime} ms`,
    assetCount === undefined ? undefined : pluralize(assetCount, 'asset'),
  ].filter((part) => part !== undefined);
  return (
    parts.length > 0 && (
      <span className={styles.readout}>
        {parts.map((part) => (
          <span key={part}>{part}</span>
        ))}
      </span>
    )
  );
}
