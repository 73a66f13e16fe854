/*
 * Counts through a sequence's frames with an interval timer, at 1 to 60 frames a second.
 */
import { useEffect, useState } from 'react';
import { clampFinite, finiteOr } from '../../../base/json';

const usualRate = 24;
const fastestRate = 60;

interface Sequence {
  readonly fps?: number;
  /** false stays on the last frame. */
  readonly loop?: boolean;
}

/** The place of the frame to show. */
export function useSequenceFrame(count: number, { fps, loop = true }: Sequence): number {
  const [frame, setFrame] = useState(0);
  const rate = clampFinite(finiteOr(fps, usualRate), 1, fastestRate);
  // Without loop, 3 frames run 0, 1, 2 and the timer stops there.
  const isPlaying = count > 1 && (loop || frame < count - 1);
  useEffect(() => {
    if (!isPlaying) return;
    const timer = setInterval(() => setFrame((shown) => (shown + 1) % count), 1000 / rate);
    return () => clearInterval(timer);
  }, [isPlaying, count, rate]);
  // The count may have shrunk below the stored frame; a count of 0 gives 0.
  return Math.min(frame, Math.max(0, count - 1));
}
