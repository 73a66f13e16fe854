/** The work's result, or a failure as soon as the signal aborts; a result that comes later is discarded. */
export function unlessAborted<Result>(
  work: Promise<Result>,
  signal: AbortSignal,
  discard?: (late: Result) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const abort = () => reject(signal.reason);
    if (signal.aborted) abort();
    signal.addEventListener('abort', abort);
    work
      .then((result) => {
        if (signal.aborted) discard?.(result);
        resolve(result);
      }, reject)
      .finally(() => signal.removeEventListener('abort', abort));
  });
}
