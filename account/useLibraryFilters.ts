/*
 * Loads the library once the author is signed in and keeps list, error and loading flag for the
 * view. Loads are numbered, and only the newest may change the state; deleting edits the list in
 * place without loading again.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useAccountStore } from './accountStore';
import { deleteLibraryFilter, type LibraryFilter, listLibraryFilters } from './studioFilters';

/** The signed-in author's uploads, as last heard from the library. */
export function useLibraryFilters() {
  const signedIn = useAccountStore((state) => state.status === 'signedIn');
  const [filters, setFilters] = useState<readonly LibraryFilter[]>([]);
  const [error, setError] = useState<string>();
  const [loading, setLoading] = useState(false);
  const latest = useRef(0);

  const load = useCallback(async () => {
    if (!signedIn) return;
    // The number is taken before the wait, so a second load makes the first one's answer stale.
    latest.current += 1;
    const turn = latest.current;
    setLoading(true);
    setError(undefined);
    const list = await listLibraryFilters();
    // An older answer must not bring back what has changed since.
    if (turn !== latest.current) return;
    setLoading(false);
    // On failure the filters loaded before stay beside the error.
    if (list.ok) setFilters(list.filters);
    else setError(list.error);
  }, [signedIn]);

  useEffect(() => void load(), [load]);

  const remove = async ({ id }: LibraryFilter) => {
    const outcome = await deleteLibraryFilter(id);
    // Filters the current list, not the one of this render, which may have changed during the
    // wait.
    if (outcome.ok) setFilters((current) => current.filter((filter) => filter.id !== id));
    else setError(outcome.error);
  };

  return { signedIn, filters, error, loading, load, remove };
}
