/**
 * Lets a task run once at a time. Whoever asks for it meanwhile shares one more run, which begins
 * when the current one has ended and so finds the newest state.
 */
export function oneAtATime<Result>(task: () => Promise<Result>): () => Promise<Result> {
  let current: Promise<Result> | undefined;
  let next: Promise<Result> | undefined;
  const run = () => {
    next = undefined;
    current = task().finally(() => {
      if (!next) current = undefined;
    });
    return current;
  };
  return () => {
    if (!current) return run();
    next ??= current.then(run, run);
    return next;
  };
}
