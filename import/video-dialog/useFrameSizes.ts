import { useLayoutEffect, useState } from 'react';
import type { FrameCompression } from '../media/clipSource';
import {
  type ClipRange,
  linesOf,
  rangeSeconds,
  type VideoImportResolution,
  videoImportResolutions,
} from './videoImportPlan';
import type { MeasureFrameBytes, VideoProbe } from './videoImportRequest';

export type FrameSizes = Readonly<Partial<Record<VideoImportResolution, number>>>;

/** Lets a moving slider come to rest before any frame is encoded. */
const settlingMs = 200;

/** The bytes of one real frame at each resolution, from the middle of the range. */
export function useFrameSizes(
  probe: VideoProbe | null,
  range: ClipRange,
  compression: FrameCompression,
  measureFrameBytes: MeasureFrameBytes,
): { readonly sizes: FrameSizes; readonly isMeasuring: boolean } {
  const [sizes, setSizes] = useState<FrameSizes>({});
  const [isMeasuring, setMeasuring] = useState(false);
  const { start, end } = range;

  // Its clean-up comes before the import goes on and closes the measured clip.
  useLayoutEffect(() => {
    if (!probe) return;
    setMeasuring(true);
    let isCurrent = true;
    const at = Math.min(start + rangeSeconds({ start, end }) / 2, probe.duration);
    const measureAll = async () => {
      const measured: Partial<Record<VideoImportResolution, number>> = {};
      for (const resolution of videoImportResolutions) {
        const bytes = await measureFrameBytes(linesOf(resolution), at, compression).catch(() => 0);
        if (!isCurrent) return;
        if (bytes > 0) measured[resolution] = bytes;
      }
      setSizes(measured);
      setMeasuring(false);
    };
    const timer = setTimeout(measureAll, settlingMs);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      setMeasuring(false);
    };
  }, [probe, start, end, compression, measureFrameBytes]);

  return { sizes, isMeasuring };
}
