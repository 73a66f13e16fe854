/*
 * Reads a video's position and frame counts for the statistics. A source without currentTime, such
 * as a canvas, is 'still', and null means that reading threw.
 */
import { roundTo } from './benchmarkLog';
import type { SourceElement } from './sourceGeometry';

/** Where the source stood when a statistics window closed. */
export type MediaSample =
  | {
      readonly currentTime: number;
      readonly readyState: number;
      readonly decodedFrames: number | null;
      readonly droppedFrames: number | null;
    }
  | { readonly kind: 'still' };

export function sampleMedia(source: SourceElement): MediaSample | null {
  if (!('currentTime' in source)) return { kind: 'still' };
  try {
    // The counts become null where the element has no such method.
    const quality = source.getVideoPlaybackQuality?.();
    return {
      currentTime: roundTo(source.currentTime, 3),
      readyState: source.readyState,
      decodedFrames: quality?.totalVideoFrames ?? null,
      droppedFrames: quality?.droppedVideoFrames ?? null,
    };
  } catch {
    return null;
  }
}
