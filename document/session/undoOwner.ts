import { useProjectStore } from '../store/projectStore';

export interface UndoHistory {
  undo(): void;
  redo(): void;
  canUndo(): boolean;
  canRedo(): boolean;
}

const claims = new Set<{ readonly history: UndoHistory }>();

/**
 * Gives an editor's own history the undo keys and the Edit menu, until the returned function is
 * called. The editor that opened last has them.
 */
export function claimUndo(history: UndoHistory): () => void {
  const claim = { history };
  claims.add(claim);
  return () => {
    claims.delete(claim);
  };
}

/** Whose steps undo and redo take: the open editor's, else the project's. */
export const undoOwner = (): UndoHistory =>
  [...claims].at(-1)?.history ?? useProjectStore.getState();
