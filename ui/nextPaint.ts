/** A window that is covered or hidden draws no frames; work must go on all the same. */
const longestWaitForPaint = 100;

/** Resolves once the page has shown what it holds now. */
export function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestAnimationFrame === 'undefined') {
      setTimeout(resolve);
      return;
    }
    // An animation frame runs just before its paint, so a task queued from it runs after.
    const frame = requestAnimationFrame(() => {
      clearTimeout(hidden);
      setTimeout(resolve);
    });
    const hidden = setTimeout(() => {
      cancelAnimationFrame(frame);
      resolve();
    }, longestWaitForPaint);
  });
}
