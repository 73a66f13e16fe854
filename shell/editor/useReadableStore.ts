import { useSyncExternalStore } from 'react';

/** A page-wide store, as far as the shell reads it. */
export interface ReadableStore<State> {
  getState(): State;
  subscribe(listener: () => void): () => void;
}

const noSubscription = () => () => {};

/** What a store holds, or the fallback for as long as the part that brings the store is missing. */
export function useReadableStore<State, Value>(
  store: ReadableStore<State> | undefined,
  select: (state: State) => Value,
  fallback: Value,
): Value {
  return useSyncExternalStore(store?.subscribe ?? noSubscription, () =>
    store ? select(store.getState()) : fallback,
  );
}
