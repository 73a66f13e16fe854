/*
 * Drives the store's currentTime from frame to frame. The one clock at module level is shared by
 * all that call the hook, and it has work only while the store is playing and has clips.
 */
import { useEffect } from 'react';
import { FrameClock } from '../frameClock';
import { useAnimationPlaybackStore } from './playbackStore';

/** Moves the playhead on by so many seconds. */
export function advancePlayhead(seconds: number): void {
  const { clips, selectedClipIndex, currentTime, playbackSpeed, loop, setCurrentTime, pause } =
    useAnimationPlaybackStore.getState();
  const clip = clips[selectedClipIndex];
  if (!clip) return;
  const { duration } = clip;
  const next = currentTime + seconds * playbackSpeed;
  // Landing exactly on the end counts as past it: a loop starts again at 0, otherwise the playhead
  // rests there and pauses.
  if (next < duration) setCurrentTime(next);
  else if (loop) setCurrentTime(duration > 0 ? next % duration : 0);
  else {
    setCurrentTime(duration);
    pause();
  }
}

/** The playhead runs while any bar or timeline shows it. */
const playbackClock = new FrameClock(
  useAnimationPlaybackStore,
  () => {
    const { isPlaying, clips } = useAnimationPlaybackStore.getState();
    return isPlaying && clips.length > 0;
  },
  advancePlayhead,
);

export function usePlaybackClock(): void {
  useEffect(() => playbackClock.join(), []);
}
