/*
 * Shows a play button, a position slider and the name of the current clip. A selection in the
 * viewport becomes the playback target through useSelectedTarget, the shared clock moves the time
 * while the clip plays, and the bar draws what the playback store then holds. Without a playable
 * clip the button and the slider are disabled, and the state reads "Live" with the subject given
 * by the parent.
 */
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { Slider } from '../../../ui/controls/Slider';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { formatClock } from './formatClock';
import styles from './PlaybackBar.module.css';
import { usePlaybackClock } from './playbackClock';
import { PauseIcon, PlayIcon, RecordDotIcon } from './playbackIcons';
import { type AnimationClipInfo, useAnimationPlaybackStore } from './playbackStore';
import { useSelectedTarget } from './useSelectedTarget';

interface PlaybackBarProps {
  /** What the author looks at while nothing can play. */
  readonly liveSubject: string;
}

/** Plays the clip of the model that was selected last. */
export function PlaybackBar({ liveSubject }: PlaybackBarProps) {
  usePlaybackClock();
  useSelectedTarget();
  // A clip of no length counts as nothing to play. The selector returns the store's own object,
  // not a new one, so the bar isn't redrawn while only the time changes.
  const clip = useAnimationPlaybackStore(({ clips, selectedClipIndex }) => {
    const selected = clips[selectedClipIndex];
    return selected && selected.duration > 0 ? selected : undefined;
  });
  const isPlaying = useAnimationPlaybackStore((playback) => playback.isPlaying);
  const { play, pause } = useAnimationPlaybackStore.getState();
  return (
    <div className={styles.bar}>
      <Tooltip text={describePlay(clip, isPlaying)}>
        <IconButton
          label={isPlaying ? 'Pause' : 'Play'}
          disabled={!clip}
          onClick={isPlaying ? pause : play}
        >
          {isPlaying ? <PauseIcon /> : <PlayIcon />}
        </IconButton>
      </Tooltip>
      <Position duration={clip?.duration ?? 0} />
      <span className={styles.state}>
        {clip ? (isPlaying ? 'Playing' : 'Paused') : 'Live'}{' '}
        <strong>{clip ? `${clip.name}, ${clip.duration.toFixed(2)} s` : liveSubject}</strong>
      </span>
      <Tooltip text="Recording is not built yet — Studio has no capture path.">
        <Button disabled icon={<RecordDotIcon className={styles.record} />}>
          Record
        </Button>
      </Tooltip>
    </div>
  );
}

/**
 * The missing clip is checked first, so isPlaying has no say while there is nothing to play.
 */
function describePlay(clip: AnimationClipInfo | undefined, isPlaying: boolean): string {
  if (!clip) return 'Nothing to play — add a model with animation and its clips appear here';
  return isPlaying ? 'Pause the animation' : `Play "${clip.name}"`;
}

/** Apart from the rest, because it changes with every frame. */
function Position({ duration }: { readonly duration: number }) {
  const currentTime = useAnimationPlaybackStore((playback) => playback.currentTime);
  // Without a clip the duration is 0, and the maximum of 1 keeps the slider's range from being
  // empty. The value is held to the duration, so a time left over from a longer clip can't pass
  // the end.
  return (
    <>
      <span className={styles.time}>
        {formatClock(currentTime)} / {formatClock(duration)}
      </span>
      <Slider
        aria-label="Playback position"
        className={styles.position}
        disabled={duration === 0}
        max={Math.max(duration, 1)}
        value={Math.min(currentTime, duration)}
        format={formatClock}
        onChange={useAnimationPlaybackStore.getState().setCurrentTime}
      />
    </>
  );
}
