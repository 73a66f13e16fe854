/*
 * Tests counting, expiry and the choice of what to drop through the `toast` functions, on a fake
 * clock that moves only when told to.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toast } from './toast';
import { useToastStore } from './toastStore';

const titles = () => useToastStore.getState().items.map(({ title }) => title);

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  // Comes before the real clock returns, so pending timers are cancelled on the clock that made
  // them.
  useToastStore.getState().clear();
  vi.useRealTimers();
});

test('an equal notice is counted in place and starts its time again', () => {
  const first = toast.success('Saved', 'a.kelvraproj');
  toast.info('Other');
  vi.advanceTimersByTime(3000);
  // Restarted at 3000 ms, the success notice now ends at 7000, as does the one without detail; the
  // info ends at 6000.
  expect(toast.success('Saved', 'a.kelvraproj')).toBe(first);
  toast.success('Saved');
  expect(useToastStore.getState().items.map(({ count }) => count)).toEqual([2, 1, 1]);
  vi.advanceTimersByTime(3999);
  expect(titles()).toEqual(['Saved', 'Saved']);
  vi.advanceTimersByTime(1);
  expect(titles()).toEqual([]);
});

test('errors outlive other notices when there are too many', () => {
  for (const title of ['e1', 'e2', 'e3', 'e4']) toast.error(title);
  toast.info('i1');
  toast.info('i2');
  expect(titles()).toEqual(['e1', 'e2', 'e3', 'e4', 'i2']);
  toast.error('e5');
  // Among five errors the new info is itself dropped, yet its id is returned.
  expect(toast.info('unseen')).toBeGreaterThan(0);
  toast.error('e6');
  expect(titles()).toEqual(['e2', 'e3', 'e4', 'e5', 'e6']);
  vi.advanceTimersByTime(60_000);
  expect(titles()).toHaveLength(5);
  toast.success('done');
  toast.clearErrors();
  toast.success('kept');
  toast.clearErrors();
  expect(titles()).toEqual(['kept']);
});
