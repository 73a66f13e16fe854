import { useEffect, useState } from 'react';

const windowMs = 1000;

/** The page's own frames per second, counted a second at a time; undefined during the first. */
export function useFrameRate(): number | undefined {
  const [rate, setRate] = useState<number>();
  useEffect(() => {
    let frames = 0;
    let start = performance.now();
    let request = requestAnimationFrame(function count() {
      frames += 1;
      const elapsed = performance.now() - start;
      if (elapsed >= windowMs) {
        setRate(Math.round((frames * 1000) / elapsed));
        frames = 0;
        start += elapsed;
      }
      request = requestAnimationFrame(count);
    });
    return () => cancelAnimationFrame(request);
  }, []);
  return rate;
}
