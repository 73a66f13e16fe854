/*
 * Works out how a source picture maps onto the preview frame, either whole with margins or cropped
 * to fill it, and how large a picture inference gets. The divisions need sides above zero, which
 * `readySourceSize` ensures for the source by giving null otherwise.
 */
import type { FrameSize } from './engineLibrary';

export interface Rect {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

/** Which part of the source lands where in the frame, both in their own pixels from the top left. */
export interface SourceGeometry {
  readonly crop: Rect;
  readonly target: Rect;
}

export type SourceElement = HTMLVideoElement | HTMLImageElement | HTMLCanvasElement;

const longestInferenceSide = 640;

export function fitSource(
  source: FrameSize,
  frame: FrameSize,
  isContained: boolean,
): SourceGeometry {
  return isContained ? containSource(source, frame) : coverFrame(source, frame);
}

/**
 * The smaller ratio makes both sides fit. For 1920x1080 in 720x1280 the scale is 0.375, so the
 * target is 720x405 at x 0, y 438.
 */
function containSource(source: FrameSize, frame: FrameSize): SourceGeometry {
  const scale = Math.min(frame.width / source.width, frame.height / source.height);
  const w = Math.max(1, Math.round(source.width * scale));
  const h = Math.max(1, Math.round(source.height * scale));
  const x = Math.round((frame.width - w) / 2);
  const y = Math.round((frame.height - h) / 2);
  return { crop: { x: 0, y: 0, w: source.width, h: source.height }, target: { x, y, w, h } };
}

/**
 * Cuts the side that is too long and centres the rest. For 1920x1080 in 720x1280 the crop is
 * 607.5x1080 at x 656.25; crops stay fractional.
 */
function coverFrame(source: FrameSize, frame: FrameSize): SourceGeometry {
  const isWider = source.width / source.height > frame.width / frame.height;
  const w = isWider ? (source.height * frame.width) / frame.height : source.width;
  const h = isWider ? source.height : (source.width * frame.height) / frame.width;
  return {
    crop: { x: (source.width - w) / 2, y: (source.height - h) / 2, w, h },
    target: { x: 0, y: 0, w: frame.width, h: frame.height },
  };
}

/** Faces are tracked on a smaller picture, whatever the preview's size. */
export function inferenceSize({ width, height }: FrameSize): FrameSize {
  // Capped at 1, so small pictures are not enlarged: 1280x720 becomes 640x360, while 320x240
  // stays.
  const scale = Math.min(1, longestInferenceSide / Math.max(width, height));
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
  };
}

/** The source's own size; null while it has no picture to give. */
export function readySourceSize(source: SourceElement): FrameSize | null {
  const size = naturalSize(source);
  // Only videos have `readyState`, and from 2 on they hold a current picture. Images without
  // dimensions yet are caught by the size test.
  const isReady = !('readyState' in source) || source.readyState >= 2;
  return isReady && size.width > 0 && size.height > 0 ? size : null;
}

function naturalSize(source: SourceElement): FrameSize {
  if ('videoWidth' in source) return { width: source.videoWidth, height: source.videoHeight };
  if ('naturalWidth' in source) return { width: source.naturalWidth, height: source.naturalHeight };
  return { width: source.width || 0, height: source.height || 0 };
}
