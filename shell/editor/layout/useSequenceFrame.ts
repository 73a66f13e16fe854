import { useEffect, useState } from 'react';

const usualRate = 24;
const fastestRate = 60;

interface Sequence {
  readonly fps?: number;
  /** false stays on the last frame. */
  readonly loop?: boolean;
}

/** The place of the frame to show. A new count starts at the first. */
export function useSequenceFrame(count: number, { fps, loop }: Sequence): number {
  const [frame, setFrame] = useState(0);
  const rate = Math.min(fastestRate, Math.max(1, fps ?? usualRate));
  useEffect(() => {
    setFrame(0);
    if (count < 2) return;
    const timer = setInterval(
      () => setFrame((shown) => (shown + 1 < count ? shown + 1 : loop === false ? shown : 0)),
      1000 / rate,
    );
    return () => clearInterval(timer);
  }, [count, rate, loop]);
  return frame;
}
