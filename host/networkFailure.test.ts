/*
 * Checks that the message comes from the cause, from the first of several causes, or from the
 * fallback when the error's own is empty.
 */
import { expect, test } from 'vitest';
import { networkFailure } from './networkFailure';

test('says what went wrong behind a failed fetch', () => {
  const refused = new Error('connect ECONNREFUSED');
  for (const cause of [refused, new AggregateError([refused, new Error('no route')])]) {
    const error = new TypeError('fetch failed', { cause });
    expect(networkFailure(error, 'Network error')).toBe('connect ECONNREFUSED');
  }
  expect(networkFailure(new Error(''), 'Network error')).toBe('Network error');
});
