export interface SpacedTask {
  /** Runs the task soon: at once after a quiet time, else when the interval is over. */
  schedule(): void;
  runNow(): void;
  cancel(): void;
}

/** A task that many changes ask for; those of one interval share a run. */
export function spacedTask(intervalMs: number, task: () => void): SpacedTask {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let lastAt = 0;
  const runNow = () => {
    lastAt = Date.now();
    task();
  };
  return {
    schedule: () => {
      if (timer !== undefined) return;
      // A clock that was set back must not make anybody wait.
      const sinceLast = Math.max(0, Date.now() - lastAt);
      timer = setTimeout(
        () => {
          timer = undefined;
          runNow();
        },
        Math.max(0, intervalMs - sinceLast),
      );
    },
    runNow,
    cancel: () => {
      clearTimeout(timer);
      timer = undefined;
    },
  };
}
