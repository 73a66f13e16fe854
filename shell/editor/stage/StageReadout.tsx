import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/registry';
import styles from './Stage.module.css';
import { useFrameRate } from './useFrameRate';

/** Frame rate and number of files, as far as they are known. */
export function StageReadout() {
  const pageRate = useFrameRate();
  const assetCount = useProjectStore(({ project }) => project?.assets.length);
  const engineRate = useEnginePreview(({ running, stats }) =>
    running && stats && stats.fps > 0 ? describeRate(stats) : undefined,
  );
  const parts = [
    engineRate ?? (pageRate === undefined ? undefined : `${pageRate} fps`),
    assetCount === undefined ? undefined : `${assetCount} ${assetCount === 1 ? 'asset' : 'assets'}`,
  ].filter(Boolean);
  return parts.length > 0 && <span className={styles.readout}>{parts.join(' · ')}</span>;
}

function describeRate({ fps, frame }: { readonly fps: number; readonly frame?: number }): string {
  return frame === undefined ? `${fps} fps` : `${fps} fps · ${frame.toFixed(1)} ms`;
}
