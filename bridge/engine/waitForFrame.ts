/*
 * Looks at the running loop once per animation frame until it has painted enough, fails, is
 * replaced or runs out of time. Those failures arrive as resolved results, not as rejections.
 */
import { requestFrame } from './frameClock';
import type { EngineFrameWait, EngineResult } from './kelvraNative';
import type { PreviewLoop } from './previewLoop';
import { failure } from './results';

type Wait = EngineResult<{ readonly paintedFrames: number }>;
type WatchedLoop = Pick<PreviewLoop, 'size' | 'paintedFrames' | 'picturesUnderWay' | 'error'>;

/** Waits until the loop that runs now has painted what is asked for. */
export function waitForFrame(
  runningLoop: () => WatchedLoop | null,
  options: EngineFrameWait,
): Promise<Wait> {
  const loop = runningLoop();
  if (!loop) return Promise.resolve(failure('preview loop is not running'));
  const { width, height } = loop.size;
  const wantedWidth = Math.trunc(options.width ?? 0);
  const wantedHeight = Math.trunc(options.height ?? 0);
  // A wanted side of 0, which is also what an absent one becomes, matches any size.
  const isOther = (wanted: number, actual: number) => wanted > 0 && wanted !== actual;
  if (isOther(wantedWidth, width) || isOther(wantedHeight, height)) {
    const expected = `${wantedWidth}x${wantedHeight}`;
    return Promise.resolve(failure(`preview loop is ${width}x${height}, expected ${expected}`));
  }

  const start = performance.now();
  // With 10 frames painted, 2 under way and 3 asked for, `next` makes the target 15. Without it
  // the target is 3 in total, which that loop has already met.
  const frames = Math.max(1, Math.floor(options.frames ?? 1));
  // Pictures on their way may show the source or the filter as it was.
  const target = frames + (options.next ? loop.paintedFrames + loop.picturesUnderWay : 0);
  const earliest = start + Math.max(0, options.minWaitMs ?? 0);
  const timeoutMs = Math.max(250, options.timeoutMs ?? 10_000);

  const look = (): Wait | null => {
    const now = performance.now();
    const { paintedFrames, error } = loop;
    // Tested first, because a replaced loop keeps its old count and could otherwise pass for
    // success.
    if (runningLoop() !== loop) return failure('preview loop changed while waiting for a frame');
    if (error !== null) return failure(error);
    // Comes before the time limit, so a late look that finds the frames painted still succeeds.
    if (paintedFrames >= target && now >= earliest) return { ok: true, paintedFrames };
    if (now < start + timeoutMs) return null;
    return failure(`preview did not paint a ${width}x${height} frame within ${timeoutMs}ms`);
  };
  return new Promise((resolve) => {
    const check = () => {
      const answer = look();
      if (answer) resolve(answer);
      else requestFrame(check);
    };
    check();
  });
}
