import { FrameClock } from '../frameClock';
import { useBlendshapeClipStore } from './blendshapeClipStore';

const { getState } = useBlendshapeClipStore;

/** For models with morph targets: the take advances while at least one is on stage, hidden or not. */
export const takeClock = new FrameClock(
  useBlendshapeClipStore,
  () => getState().playing && getState().driveMode === 'clip',
  (seconds) => getState().tick(seconds),
);
