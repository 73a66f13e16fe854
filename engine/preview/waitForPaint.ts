const limitMs = 200;

/** Resolves once the page has shown what it holds now. A minimised window paints nothing: go on then. */
export function waitForPaint(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, limitMs);
    // The first frame draws the change, the second comes after it was shown.
    requestAnimationFrame(() => requestAnimationFrame(() => resolve()));
  });
}
