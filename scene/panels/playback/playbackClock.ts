import { useEffect } from 'react';
import { useAnimationPlaybackStore } from './playbackStore';

/** Moves the playhead on by so many seconds. */
export function advancePlayhead(seconds: number): void {
  const { clips, selectedClipIndex, currentTime, playbackSpeed, loop, setCurrentTime, pause } =
    useAnimationPlaybackStore.getState();
  const clip = clips[selectedClipIndex];
  if (!clip) return;
  const { duration } = clip;
  const next = currentTime + seconds * playbackSpeed;
  if (next < duration) setCurrentTime(next);
  else if (loop) setCurrentTime(duration > 0 ? next % duration : 0);
  else {
    setCurrentTime(duration);
    pause();
  }
}

let users = 0;
let frame: number | undefined;

function run(startedAt: number): void {
  let steppedAt = startedAt;
  const step = (now: number) => {
    const { isPlaying, clips } = useAnimationPlaybackStore.getState();
    frame = undefined;
    if (users === 0 || !isPlaying || clips.length === 0) return;
    advancePlayhead(Math.max(0, now - steppedAt) / 1000);
    steppedAt = now;
    frame = requestAnimationFrame(step);
  };
  frame = requestAnimationFrame(step);
}

function start(): void {
  const { isPlaying, clips } = useAnimationPlaybackStore.getState();
  if (frame === undefined && isPlaying && clips.length > 0) run(performance.now());
}

/** The playhead runs while any bar or timeline shows it, and only once however many do. */
export function usePlaybackClock(): void {
  useEffect(() => {
    users += 1;
    start();
    const stopWatching = useAnimationPlaybackStore.subscribe(start);
    return () => {
      users -= 1;
      stopWatching();
    };
  }, []);
}
