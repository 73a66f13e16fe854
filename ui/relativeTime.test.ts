/*
 * Pins the wording of relative times against a fixed local `now`, so the results don't depend on
 * the day or time zone of the run.
 */
import { expect, test } from 'vitest';
import { formatRelativeTime } from './relativeTime';

/**
 * 20 May, 00:50, as months count from 0. Just after midnight, calendar days and elapsed hours
 * differ: 23:30 is 80 minutes ago, yet "Yesterday".
 */
const now = new Date(2024, 4, 20, 0, 50).getTime();

test.each([
  [now - 59_000, 'Just now'],
  [now - 61_000, '1 minute ago'],
  [new Date(2024, 4, 19, 23, 30).getTime(), 'Yesterday'],
  [new Date(2024, 4, 14, 23, 59).getTime(), '6 days ago'],
  [new Date(2024, 4, 13).getTime(), 'Last week'],
  [new Date(2024, 4, 6).getTime(), '6 May'],
  [new Date(2023, 11, 31).getTime(), '31 Dec 2023'],
  [now + 1, '20 May'],
  [Number.NaN, 'Unknown'],
  [0, 'Unknown'],
])('%s reads "%s"', (time, text) => {
  expect(formatRelativeTime(time, now)).toBe(text);
});

test('counts hours within one day', () => {
  const evening = new Date(2024, 4, 20, 23, 50).getTime();
  // 23 hours and 40 minutes are rounded down.
  expect(formatRelativeTime(new Date(2024, 4, 20, 0, 10).getTime(), evening)).toBe('23 hours ago');
});
