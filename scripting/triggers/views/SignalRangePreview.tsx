/*
 * Shows how a recorded face clip moves the chosen signal, beside the range set for it. A missing
 * source or clip ends in a note that says why there is no preview. Otherwise one clamped score
 * feeds the caption, the mapped output and the bar.
 */
import { clampSignal, mapContinuousSignal } from '../continuousSignal';
import type { ClipSignal } from './clipSignal';
import { InfoNote } from './Notes';
import styles from './SignalRangePreview.module.css';

interface SignalRangePreviewProps {
  readonly signal: string;
  /** The blendshape that a clip can show for the signal. */
  readonly source: string | undefined;
  /**
   * Null until there is a recording to follow.
   */
  readonly clip: ClipSignal | null;
  /** The source merely stands in for the signal. */
  readonly isProxy: boolean;
  readonly lo: number;
  readonly hi: number;
  readonly isContinuous: boolean;
}

/** Follows the recorded face clip while the author sets the range. */
export function SignalRangePreview(props: SignalRangePreviewProps) {
  const { signal, source, clip, isProxy, lo, hi, isContinuous } = props;
  // Checked before the clip, because no recording can help a signal that has no blendshape to
  // show.
  if (!source) {
    return (
      <InfoNote>
        {signal} is derived from the face transform, not a blendshape — Studio cannot simulate it.
        Tune it on device.
      </InfoNote>
    );
  }
  if (!clip) {
    return (
      <InfoNote>
        No signal preview: it takes a face recorded on a phone. Once one has sent its take, you see{' '}
        {source} move while you set the range.
      </InfoNote>
    );
  }
  const value = clampSignal(clip.score);
  // Uses the mapping for continuous bindings, so with a range of 0.15 to 0.8 a score of 0.8 adds
  // "→ 1.00". An event binding has no range, so it gets neither this output nor the markers. If
  // the clip peaks at 0.62, the same upper bound of 0.8 is reported as unreachable.
  const output = isContinuous ? ` → ${mapContinuousSignal(lo, hi, value).toFixed(2)}` : '';
  return (
    <div className={styles.preview}>
      <div className={styles.caption}>
        <span>
          {source}
          {isProxy && ` (stand-in for ${signal})`}
        </span>
        <span>
          {value.toFixed(2)}
          {output}
        </span>
      </div>
      <div className={styles.bar}>
        <div className={styles.fill} style={{ width: `${value * 100}%` }} />
        {isContinuous && (
          <>
            <Marker at={lo} title={`inputLo ${lo}`} />
            <Marker at={hi} title={`inputHi ${hi}`} />
          </>
        )}
      </div>
      {clip.range && (
        <p>
          clip range {clip.range.min.toFixed(2)} – {clip.range.max.toFixed(2)}
          {isContinuous && hi > clip.range.max && (
            <span className={styles.unreachable}>
              {` · input high (${hi}) is above anything this clip reached, so full output is unreachable`}
            </span>
          )}
        </p>
      )}
      {isProxy && (
        <p>
          On device {signal} comes from landmark EAR unless the blendshape model is already on, in
          which case the runtime uses {source} itself — same 0..1 polarity either way.
        </p>
      )}
    </div>
  );
}

/**
 * Places a bound along the bar, 0.15 at 15%. The position is clamped to stay on the bar, while the
 * title keeps the number as set.
 */
function Marker({ at, title }: { readonly at: number; readonly title: string }) {
  return (
    <span title={title} className={styles.marker} style={{ left: `${clampSignal(at) * 100}%` }} />
  );
}
