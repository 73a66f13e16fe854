/*
 * Checks how `MaskHistory` merges, drops and limits its steps, with pixel access that does
 * nothing.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createMaskDocument } from './maskDocument';
import { MaskHistory, maskHistoryMaxPatchBytes } from './maskHistory';

afterEach(() => vi.useRealTimers());

const doc = (resolution: number) => ({ ...createMaskDocument(), resolution });

test('a drag is one step however long it lasts, and ends what could be redone', () => {
  vi.useFakeTimers();
  const history = new MaskHistory({ read: () => null, write: () => {} });
  const change = (from: number, coalesceKey: string, pause: number) => {
    vi.advanceTimersByTime(pause);
    history.record({ label: `from ${from}`, doc: doc(from), coalesceKey });
  };
  change(1, 'opacity', 0);
  change(2, 'opacity', 399);
  change(3, 'opacity', 399);
  change(4, 'scale', 10);
  change(5, 'scale', 400);
  // Changes 1 to 3 merge although 798 ms pass, since each renews the time. Change 4 has another
  // key, and 5 comes after exactly 400 ms, which is no longer below the limit. The steps left hold
  // documents 1, 4 and 5.
  expect([6, 5, 4].map((now) => history.undo(doc(now))?.resolution)).toEqual([5, 4, 1]);
  expect(history.undo(doc(1))).toBeNull();

  history.redo(doc(1));
  expect(history.status()).toMatchObject({ canRedo: true, undoLabel: 'from 1' });
  change(7, 'scale', 0);
  expect(history.status()).toMatchObject({ canRedo: false, undoLabel: 'from 7' });
});

test('pixels are kept only up to a limit, but always those of the last step', () => {
  const history = new MaskHistory({ read: () => null, write: () => {} });
  // Four such patches exceed the limit by 16 bytes, so three of the five stay.
  const size = maskHistoryMaxPatchBytes / 4 + 4;
  const patch = { layerId: 'a', x: 0, y: 0, w: 1, h: 1, data: new Uint8ClampedArray(size) };
  for (let step = 0; step < 5; step += 1) history.record({ label: 'Clear', patch });
  let steps = 0;
  while (history.undo(doc(1))) steps += 1;
  expect(steps).toBe(3);
});
