/*
 * Lets the user choose a model and a clip, play it, step through it and seek on a track. The parts
 * pass little between them: each reads the playback store and writes back to it. The clock joined
 * at the top moves the store's currentTime while a clip plays, and the readout and the track
 * redraw from that; the timeline itself doesn't subscribe to the time, so it isn't redrawn with
 * every frame. As long as the store has no clip at the selected index, the transport and the
 * options are disabled and a line of text stands in for the track.
 */
import { Square, StepBack, StepForward } from 'lucide-react';
import type { PointerEvent } from 'react';
import type { ProjectAsset } from '../../../document/projectRecord';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { IconButton } from '../../../ui/controls/IconButton';
import { Select } from '../../../ui/controls/Select';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { icon } from '../../../ui/icons/icon';
import styles from './AnimationTimeline.module.css';
import { formatSeconds } from './formatClock';
import { usePlaybackClock } from './playbackClock';
import { PauseIcon, PlayIcon } from './playbackIcons';
import { type AnimationClipInfo, useAnimationPlaybackStore } from './playbackStore';
import { useModelAssets } from './useModelAssets';

const StopIcon = icon(Square, 12, { fill: 'currentColor' });
const StepBackIcon = icon(StepBack, 14);
const StepForwardIcon = icon(StepForward, 14);

/**
 * The values are strings made in the same way as the select's current value below, so 0.5 in the
 * store matches the option "0.5". A speed other than these four would match no option.
 */
const speeds = [0.25, 0.5, 1, 2].map((speed) => ({ value: `${speed}`, label: `${speed}x` }));
/**
 * Measured in the clip's own time, so the playback speed doesn't change the size of a step.
 */
const stepSeconds = 0.1;

/** The classic editor's timeline of the model that plays. */
export function AnimationTimeline() {
  // Stands before the early return because React needs the same hooks in the same order on each
  // render.
  usePlaybackClock();
  const models = useModelAssets();
  // Undefined when the index points past the list, as index 0 does while the clips are still
  // empty.
  const clip = useAnimationPlaybackStore((playback) => playback.clips[playback.selectedClipIndex]);
  const targetId = useAnimationPlaybackStore((playback) => playback.selectedAnimationModelId);
  if (models.length === 0) return null;
  // A clip can be missing for two reasons, and this tells them apart: a listed model is chosen and
  // its clips are awaited, or no listed model is chosen.
  const isKnownTarget = models.some(({ id }) => id === targetId);
  return (
    <section aria-label="Animation" className={styles.timeline}>
      <header className={styles.header}>
        <h3 className={styles.title}>Animation</h3>
        <TargetSelects models={models} />
        <Transport clip={clip} />
        <PlaybackOptions disabled={!clip} />
      </header>
      {clip ? (
        <Track duration={clip.duration} />
      ) : (
        <p className={styles.empty}>
          {isKnownTarget ? 'Loading clips...' : 'Select a model above'}
        </p>
      )}
    </section>
  );
}

/**
 * The selects work with strings and the store with null and numbers, so values are converted on
 * the way in and out. Clips are told apart by index because two may share a name. With a single
 * clip there is nothing to choose, as the store resets the index to 0 with each new list.
 */
function TargetSelects({ models }: { readonly models: readonly ProjectAsset[] }) {
  const targetId = useAnimationPlaybackStore((playback) => playback.selectedAnimationModelId);
  const clips = useAnimationPlaybackStore((playback) => playback.clips);
  const clipIndex = useAnimationPlaybackStore((playback) => playback.selectedClipIndex);
  const { setSelectedAnimationModelId, selectClip } = useAnimationPlaybackStore.getState();
  return (
    <div className={styles.group}>
      <Select
        aria-label="Model"
        value={targetId ?? ''}
        options={[
          { value: '', label: 'Select model...' },
          ...models.map(({ id, name }) => ({ value: id, label: name })),
        ]}
        onChange={(id) => setSelectedAnimationModelId(id || null)}
      />
      {clips.length > 1 && (
        <Select
          aria-label="Clip"
          value={`${clipIndex}`}
          options={clips.map(({ name, duration }, index) => ({
            value: `${index}`,
            label: `${name} (${formatSeconds(duration)})`,
          }))}
          onChange={(index) => selectClip(Number(index))}
        />
      )}
    </div>
  );
}

/**
 * Subscribes to the time itself, so that this group and not the whole timeline redraws as the
 * playhead moves. A step changes only the time: a clip that is playing goes on from the new place.
 */
function Transport({ clip }: { readonly clip: AnimationClipInfo | undefined }) {
  const isPlaying = useAnimationPlaybackStore((playback) => playback.isPlaying);
  const currentTime = useAnimationPlaybackStore((playback) => playback.currentTime);
  const { play, pause, stop, setCurrentTime } = useAnimationPlaybackStore.getState();
  // The 0 is only a filler, since the buttons can't be pressed without a clip.
  const duration = clip?.duration ?? 0;
  // Play and Pause take turns in the third place. The place serves as key, so the same button
  // stays mounted and keeps the keyboard focus when its label and action change.
  const buttons = [
    { label: 'Stop', Icon: StopIcon, act: stop },
    {
      label: 'Step Back',
      Icon: StepBackIcon,
      // From 0.05 s a step back lands on 0, not on -0.05.
      act: () => setCurrentTime(Math.max(0, currentTime - stepSeconds)),
    },
    isPlaying
      ? { label: 'Pause', Icon: PauseIcon, act: pause }
      : { label: 'Play', Icon: PlayIcon, act: play },
    {
      label: 'Step Forward',
      Icon: StepForwardIcon,
      // In a clip of 3 s, a step from 2.95 lands on 3, not on 3.05.
      act: () => setCurrentTime(Math.min(duration, currentTime + stepSeconds)),
    },
  ];
  return (
    <div className={styles.group}>
      {buttons.map(({ label, Icon, act }, place) => (
        <Tooltip key={place} text={label}>
          <IconButton label={label} disabled={!clip} onClick={act}>
            <Icon />
          </IconButton>
        </Tooltip>
      ))}
      <span className={styles.readout}>
        {clip ? `${formatSeconds(currentTime)} / ${formatSeconds(duration)}` : 'Select model'}
      </span>
    </div>
  );
}

/**
 * Speed and loop belong to the player, not to a clip: choosing another model or clip leaves both
 * as they are.
 */
function PlaybackOptions({ disabled }: { readonly disabled: boolean }) {
  const speed = useAnimationPlaybackStore((playback) => playback.playbackSpeed);
  const loop = useAnimationPlaybackStore((playback) => playback.loop);
  const { setPlaybackSpeed, setLoop } = useAnimationPlaybackStore.getState();
  return (
    <div className={styles.group}>
      <Select
        aria-label="Speed"
        className={styles.speed}
        disabled={disabled}
        value={`${speed}`}
        options={speeds}
        onChange={(value) => setPlaybackSpeed(Number(value))}
      />
      <Checkbox label="Loop" disabled={disabled} checked={loop} onChange={setLoop} />
    </div>
  );
}

/**
 * Shares of the duration; for a clip of 3 s they stand for 0, 0.75, 1.5, 2.25 and 3 s.
 */
const marks = [0, 0.25, 0.5, 0.75, 1];

function Track({ duration }: { readonly duration: number }) {
  const currentTime = useAnimationPlaybackStore((playback) => playback.currentTime);
  const { setCurrentTime } = useAnimationPlaybackStore.getState();
  // At 1.5 s of 3 s this gives 50%. A clip without length stays at 0% instead of dividing by zero,
  // and a time past the end is held at 100%.
  const at = `${duration > 0 ? Math.min(currentTime / duration, 1) * 100 : 0}%`;
  // Measures the track and not the element that was hit, since the press may land on the played
  // part or the playhead inside it. On a track 200 px wide that begins at 100, a press at 150 in a
  // clip of 4 s seeks to 50 / 200 * 4 = 1 s. A track without width is skipped, because the
  // division would give no usable time.
  const seek = (event: PointerEvent<HTMLDivElement>) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    if (width > 0) setCurrentTime(((event.clientX - left) / width) * duration);
  };
  return (
    <>
      <div data-track className={styles.track} onPointerDown={seek}>
        <div className={styles.played} style={{ width: at }} />
        <div className={styles.playhead} style={{ left: at }} />
      </div>
      <div className={styles.marks}>
        {marks.map((mark) => (
          <span key={mark}>{formatSeconds(mark * duration, 1)}</span>
        ))}
      </div>
    </>
  );
}
