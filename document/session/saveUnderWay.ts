let running: Promise<unknown> | undefined;

/** Has others wait until the open project's file is written; the promise must never fail. */
export function trackSave(save: Promise<unknown>): void {
  running = save;
  save.then(() => {
    if (running === save) running = undefined;
  });
}

/**
 * Settles while no save runs: a file that is read before would be the one from before the save, and
 * an edit made before would count as new work, though the save may have stored it.
 */
export async function saveUnderWay(): Promise<void> {
  while (running) await running;
}
