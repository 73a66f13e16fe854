/*
 * Keeps two lists of entries: `past` ends with the newest move, and `future` starts with the one
 * to redo next. Undo and redo carry one entry across and return it for the caller to apply, or
 * return null when there is none. A push adds to `past` and empties `future`.
 */
import { create } from 'zustand';

export interface TransformHistoryEntry<State = unknown> {
  /** What the author did, such as "Move model". */
  readonly description: string;
  /**
   * Kept by reference, so changing the object after a push changes the history too.
   */
  readonly state: State;
  /** Milliseconds since the epoch. */
  readonly timestamp: number;
}

interface TransformHistoryState {
  readonly past: readonly TransformHistoryEntry[];
  readonly future: readonly TransformHistoryEntry[];
  readonly maxHistorySize: number;
  pushState(entry: Omit<TransformHistoryEntry, 'timestamp'>): void;
  undo(): TransformHistoryEntry | null;
  redo(): TransformHistoryEntry | null;
  clear(): void;
  canUndo(): boolean;
  canRedo(): boolean;
}

/** Past and undone moves of models in the 3D viewport, which restores the states itself. */
export const useTransformHistoryStore = create<TransformHistoryState>()((set, get) => ({
  past: [],
  future: [],
  maxHistorySize: 50,

  // With 50 entries held, a further push drops the oldest.
  pushState: (entry) =>
    set(({ past, maxHistorySize }) => ({
      past: [...past, { ...entry, timestamp: Date.now() }].slice(-maxHistorySize),
      future: [],
    })),

  undo: () => {
    const { past, future } = get();
    const entry = past.at(-1);
    if (!entry) return null;
    // Goes in front, so that after undoing 59 and then 58 `future` is 58, 59 and redo starts with
    // 58.
    set({ past: past.slice(0, -1), future: [entry, ...future] });
    return entry;
  },

  redo: () => {
    const { past, future } = get();
    const [entry, ...rest] = future;
    if (!entry) return null;
    set({ past: [...past, entry], future: rest });
    return entry;
  },

  clear: () => set({ past: [], future: [] }),
  canUndo: () => get().past.length > 0,
  canRedo: () => get().future.length > 0,
}));
