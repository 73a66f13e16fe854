/*
 * Checks the transform history through its shared store: the cap on entries, the order of undo and
 * redo, and the loss of redoable moves after a push.
 */
import { expect, test } from 'vitest';
import { useTransformHistoryStore } from './transformHistoryStore';

test('moves are undone newest first and redone in order, until a new one is made', () => {
  const { pushState, undo, redo, canRedo } = useTransformHistoryStore.getState();
  for (let move = 0; move < 60; move += 1) pushState({ description: 'Move model', state: move });
  expect(useTransformHistoryStore.getState().past).toHaveLength(50);
  // Of moves 0 to 59 the last 50 remain, 10 to 59. Two undos take 59 and 58, and the redos give
  // them back in reverse.
  expect([undo()?.state, undo()?.state, redo()?.state, redo()?.state]).toEqual([59, 58, 58, 59]);
  expect(redo()).toBeNull();
  undo();
  pushState({ description: 'Move model', state: 'new' });
  expect(canRedo()).toBe(false);
});
