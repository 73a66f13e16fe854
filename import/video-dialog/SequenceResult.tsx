/*
 * Sums up the chosen settings as a frame count, a frame size and an estimated package size. The
 * first two follow at once from the probe and the choices, but the package size has to wait for
 * `measured`. The frame count is worked out once and used for both the count shown and the package
 * size, so the two agree.
 */
import { ResultStat, ResultStats } from '../../ui/modal/ResultStat';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { videoImportMaxFrames } from '../media/clipSource';
import { sequenceFrameSize } from '../media/sequenceFrameSize';
import type { MeasuredFrames } from './ClipSettings';
import type { VideoImportChoices } from './useVideoImportChoices';
import styles from './VideoImportDialog.module.css';
import {
  formatByteSize,
  frameCount,
  longestSeconds,
  rangeSeconds,
  wantedFrames,
} from './videoImportPlan';
import type { VideoProbe } from './videoImportRequest';

interface SequenceResultProps {
  readonly probe: VideoProbe;
  readonly choices: VideoImportChoices;
  readonly measured: MeasuredFrames;
}

/** What the chosen settings come to. */
export function SequenceResult({ probe, choices, measured }: SequenceResultProps) {
  const { resolution, range, options } = choices;
  const { fps, maxEdge } = options;
  const frames = frameCount(range, fps);
  // Before the limits are applied, an empty range wants 0 frames, while `frameCount` still gives
  // 1.
  const wanted = wantedFrames(range, fps);
  // A 1080×1920 clip at 720 lines becomes 720×1280; the lines count the shorter side.
  const { width, height } = sequenceFrameSize(probe, maxEdge);
  return (
    <section className={styles.result}>
      <SectionLabel>Result</SectionLabel>
      <ResultStats>
        <ResultStat
          label="Frames"
          value={`${frames}`}
          note={
            wanted > frames
              ? `capped from ${wanted}`
              : `${rangeSeconds(range).toFixed(1)} sec at ${fps} fps`
          }
        />
        <ResultStat
          label="Frame size"
          value={`${width}×${height}`}
          note={resolution === 'source' ? 'unchanged' : 'scaled'}
        />
        <ResultStat
          label="Package size"
          {...packageSize(measured, measured.sizes[resolution], frames)}
        />
      </ResultStats>
      <p className={styles.caption}>
        {`A sequence holds at most ${videoImportMaxFrames} frames, so ${fps} fps covers ${longestSeconds(fps).toFixed(1)} sec. Lower the rate for a longer clip.`}
      </p>
    </section>
  );
}

/**
 * Measuring is checked first because `measured.sizes` may still hold bytes for the previous range
 * or compression. Once measuring is over, a missing size means that encoding the frame failed or
 * gave no bytes.
 */
function packageSize(
  { isMeasuring }: MeasuredFrames,
  frameBytes: number | undefined,
  frames: number,
) {
  if (isMeasuring) return { value: '—', note: 'measuring' };
  if (frameBytes === undefined) return { value: '—', note: 'could not measure' };
  return {
    value: formatByteSize(frameBytes * frames),
    note: `about ${formatByteSize(frameBytes)} per frame`,
  };
}
