import type { ImageSize } from '../../base/imageSize';

const toEven = (side: number) => Math.max(2, Math.round(side / 2) * 2);

/** Encoders want even sides. */
export const evenSize = ({ width, height }: ImageSize, scale: number): ImageSize => ({
  width: toEven(width * scale),
  height: toEven(height * scale),
});

/** A sequence's frames when the shorter side has at most so many lines; null keeps them all. */
export function sequenceFrameSize(source: ImageSize, lines: number | null): ImageSize {
  const shorter = Math.min(source.width, source.height);
  return evenSize(source, lines && shorter > lines ? lines / shorter : 1);
}
