/*
 * Pins the clamping, the rounding and the switch from KB to MB at 1,048,576 bytes.
 */
import { expect, test } from 'vitest';
import { formatProjectSize } from './formatProjectSize';

test.each([
  [-3, '0 KB'],
  [100, '1 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1.0 MB'],
])('%d bytes are "%s"', (bytes, text) => expect(formatProjectSize(bytes)).toBe(text));
