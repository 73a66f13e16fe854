/*
 * Checks that the checksum doesn't depend on where a view starts, and compares it with a known
 * value.
 */
import { expect, test } from 'vitest';
import { crc32 } from './crc32';

test('the sum is the same wherever the bytes lie in their buffer', () => {
  const text = new TextEncoder().encode('The sum must not depend on the place.');
  // Covers empty input and lengths just below, at and above one sixteen-byte step.
  for (const length of [0, 1, 2, 3, 15, 16, 17, text.length]) {
    const sums = [0, 1, 2, 3].map((place) => {
      const buffer = new Uint8Array(place + length);
      buffer.set(text.subarray(0, length), place);
      return crc32(buffer.subarray(place));
    });
    expect(new Set(sums).size).toBe(1);
  }
  expect(crc32(new TextEncoder().encode('123456789'))).toBe(0xcbf43926);
});
