/*
 * Shows a hint until the store holds a clip, then controls to play, pause, scrub and discard it,
 * with the pinned sources beneath. Clip, time and play state come from store selectors, so the
 * readout and the slider follow each tick, and every control answers through a store action.
 * Nothing is kept locally; the takeClock is what moves the time on while playing is set.
 */
import { Button } from '../../../ui/controls/Button';
import { Slider } from '../../../ui/controls/Slider';
import { useBlendshapeClipStore } from './blendshapeClipStore';
import styles from './ClipView.module.css';
import { PinnedSourcesStrip } from './PinnedSourcesStrip';

/** Plays and scrubs the recorded face take. */
export function BlendshapeClipTransport() {
  const clip = useBlendshapeClipStore((take) => take.clip);
  const isPlaying = useBlendshapeClipStore((take) => take.playing);
  const currentTime = useBlendshapeClipStore((take) => take.currentTime);
  // Read without subscribing: the store makes its actions once and no set call replaces them.
  const { setPlaying, setClip, seek } = useBlendshapeClipStore.getState();
  if (!clip) {
    return (
      <p className={styles.hint}>
        No take yet. On the companion app tap “Record blendshapes”, make a range of expressions,
        then stop: the take shows up here, to scrub and to tune bindings against.
      </p>
    );
  }
  const { duration, frames, names } = clip;
  return (
    <section aria-label="Blendshape take" className={styles.transport}>
      <div className={styles.bar}>
        <Button onClick={() => setPlaying(!isPlaying)}>{isPlaying ? '❚❚ Pause' : '▶ Play'}</Button>
        <span className={styles.value}>
          {currentTime.toFixed(2)}s / {duration.toFixed(2)}s
        </span>
        <Slider
          aria-label="Take position"
          className={styles.scrub}
          max={duration}
          value={currentTime}
          format={(seconds) => `${seconds.toFixed(2)} s`}
          onChange={(seconds) => {
            // Pausing keeps the next tick from carrying the time away from the point just chosen;
            // seek then holds it within 0 and the duration.
            setPlaying(false);
            seek(seconds);
          }}
        />
        <Button variant="quiet" title="Discard clip" onClick={() => setClip(null)}>
          ✕ clear
        </Button>
      </div>
      <PinnedSourcesStrip />
      <p className={styles.hint}>
        {frames.length} frames · {names.length} sources. Scrub to a pose, then tune weights in the
        Blendshapes panel — the model updates live.
      </p>
    </section>
  );
}
