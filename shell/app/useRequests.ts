import { useEffect, useEffectEvent } from 'react';
import type { ReadableStore } from '../editor/useReadableStore';

/** The last request answered, by kind. It outlives the app root: what was asked before is over. */
const answered = new Map<string, number>();

/** Answers every request that another part makes by raising a counter in a store of its own. */
export function useRequests<State>(
  kind: string,
  store: ReadableStore<State>,
  countOf: (state: State) => number,
  onRequest: (state: State) => void,
): void {
  const look = useEffectEvent((state: State) => {
    const count = countOf(state);
    if (count === (answered.get(kind) ?? 0)) return;
    answered.set(kind, count);
    if (count > 0) onRequest(state);
  });
  useEffect(() => {
    look(store.getState());
    return store.subscribe(() => look(store.getState()));
  }, [store]);
}
