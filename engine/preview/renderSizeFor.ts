import type { FrameSize } from '../useEnginePreview';

/** The longer and the shorter side that a frame of the class fits into. */
const frameClasses = { realtime: [1280, 720], high: [1920, 1080] } as const;
export type FrameClass = keyof typeof frameClasses;

/** The engine's frame for a source: its own shape, or the given width-to-height ratio. */
export function renderSizeFor(
  sourceWidth: number,
  sourceHeight: number,
  quality: FrameClass,
  ratio = sourceWidth / sourceHeight,
): FrameSize {
  const [long, short] = frameClasses[quality];
  const [maxWidth, maxHeight] = ratio >= 1 ? [long, short] : [short, long];
  const width = Math.min(maxWidth, maxHeight * ratio);
  return { width: toEven(width), height: toEven(width / ratio) };
}

/** Video encoders refuse odd sides. */
const toEven = (side: number) => Math.max(2, Math.round(side / 2) * 2);
