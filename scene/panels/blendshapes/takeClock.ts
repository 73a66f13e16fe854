import { useEffect } from 'react';
import { useBlendshapeClipStore } from './blendshapeClipStore';

let users = 0;
let running: number | undefined;
let steppedAt = 0;

const isPlaying = () => {
  const { driveMode, playing } = useBlendshapeClipStore.getState();
  return users > 0 && playing && driveMode === 'clip';
};

function step(now: number): void {
  useBlendshapeClipStore.getState().tick(Math.max(0, now - steppedAt) / 1000);
  steppedAt = now;
  running = isPlaying() ? requestAnimationFrame(step) : undefined;
}

function start(): void {
  if (running !== undefined || !isPlaying()) return;
  steppedAt = performance.now();
  running = requestAnimationFrame(step);
}

/**
 * A take advances while at least one model on stage has morph targets: one step in a frame, however
 * many do, and also while the stage is hidden and draws nothing.
 */
export function useTakeAdvance(hasMorphs: boolean): void {
  useEffect(() => {
    if (!hasMorphs) return;
    users += 1;
    start();
    const stopWatching = useBlendshapeClipStore.subscribe(start);
    return () => {
      users -= 1;
      stopWatching();
    };
  }, [hasMorphs]);
}
