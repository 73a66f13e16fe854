import { targetAspectRatios } from '../previewSource';
import type { FrameSize } from '../useEnginePreview';

/** The part of the frame that every target aspect keeps, as fractions of it. */
export function safeAreaOf(frame: FrameSize): FrameSize {
  const shape = frame.height > 0 ? frame.width / frame.height : 9 / 16;
  const ratios = Object.values(targetAspectRatios);
  return {
    width: Math.min(1, ...ratios.map((ratio) => ratio / shape)),
    height: Math.min(1, ...ratios.map((ratio) => shape / ratio)),
  };
}
