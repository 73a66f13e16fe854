/*
 * Holds what is chosen in the dialog and derives the import options from it. Range changes pass
 * through `fitRange`, which keeps the range within what the frame limit covers at the rate.
 */
import { useState } from 'react';
import type { FrameCompression } from '../media/clipSource';
import {
  type ClipRange,
  fitRange,
  initialRange,
  linesOf,
  moveEnd,
  moveStart,
  type VideoImportFrameRate,
  type VideoImportResolution,
} from './videoImportPlan';
import type { VideoImportOptions, VideoProbe } from './videoImportRequest';

export type VideoImportChoices = ReturnType<typeof useVideoImportChoices>;

/** The author's choices stay for the next clip; the range belongs to one clip. */
export function useVideoImportChoices(probe: VideoProbe | null) {
  const [resolution, setResolution] = useState<VideoImportResolution>('720');
  const [rate, setRate] = useState<VideoImportFrameRate>('12');
  const [compression, setCompression] = useState<FrameCompression>('lossless');
  const [includeAudio, setIncludeAudio] = useState(false);
  const [range, setRange] = useState<ClipRange>({ start: 0, end: 0 });
  const [rangeOf, setRangeOf] = useState<VideoProbe | null>(null);

  const duration = probe?.duration ?? 0;
  // At least 0.1, so the sliders keep some length when the duration is 0.
  const sliderMax = Math.max(0.1, duration);
  const fps = Number(rate);
  const changeRange = (next: ClipRange) => setRange(fitRange(next, fps, duration));
  // A new probe object resets the range during render, before the old one can be shown. `rangeOf`
  // must be set too, or this would repeat without end.
  if (probe && probe !== rangeOf) {
    setRangeOf(probe);
    changeRange(initialRange(duration));
  }

  const options: VideoImportOptions = {
    maxEdge: linesOf(resolution),
    fps,
    startSeconds: range.start,
    endSeconds: range.end,
    compression,
    includeAudio,
  };
  return {
    resolution,
    rate,
    range,
    sliderMax,
    options,
    setResolution,
    setRate: (next: VideoImportFrameRate) => {
      // `fps` still holds the old rate here, so the range is fitted with `next`: 10 seconds at 12
      // fps become 5 at 24.
      setRate(next);
      setRange(fitRange(range, Number(next), duration));
    },
    setCompression,
    setIncludeAudio,
    setStart: (start: number) => changeRange(moveStart(range, start, sliderMax)),
    setEnd: (end: number) => changeRange(moveEnd(range, end)),
  };
}
