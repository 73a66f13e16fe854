import { useSyncExternalStore } from 'react';

let covers = 0;
const listeners = new Set<() => void>();

function change(by: 1 | -1): void {
  covers += by;
  for (const notify of [...listeners]) notify();
}

/** Tells what lies behind that nobody sees it, until the returned function is called. */
export function coverWindow(): () => void {
  change(1);
  return () => change(-1);
}

function subscribe(changed: () => void): () => void {
  listeners.add(changed);
  return () => listeners.delete(changed);
}

/** An editor stands over the whole window: views behind it need not draw. */
export const useIsWindowCovered = () => useSyncExternalStore(subscribe, () => covers > 0);
