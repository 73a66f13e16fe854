import { FrameClock } from '../frameClock';
import { useBlendshapeClipStore } from './blendshapeClipStore';

const { getState } = useBlendshapeClipStore;

/** The take advances while a model with morph targets is on stage, hidden or not, or its controls show. */
export const takeClock = new FrameClock(
  useBlendshapeClipStore,
  () => getState().playing && getState().driveMode === 'clip',
  (seconds) => getState().tick(seconds),
);
