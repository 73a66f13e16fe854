/*
 * Checks the patching against a real browser recording and against pieces cut from its start.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { withFrameDuration } from './frameDuration';

const recording = new Uint8Array(
  readFileSync(new URL('./fixtures/recorded.webm', import.meta.url)),
);

test('names the frame duration of a browser recording once', () => {
  const patched = Buffer.concat(withFrameDuration(recording));
  const at = patched.indexOf(Buffer.from('23e383', 'hex'));
  // The bytes `01fca055` are 33333333, the nanoseconds of one frame at 30 a second: 1e9 / 30,
  // rounded.
  expect(patched.readUInt32BE(patched.indexOf(Buffer.from('01fca055', 'hex'), at))).toBe(33333333);
  expect(withFrameDuration(patched)).toEqual([patched]);
});

test('gives anything else back as it was', () => {
  for (const length of [0, 3, 50, 120]) {
    const cut = recording.subarray(0, length);
    expect(withFrameDuration(cut)).toEqual([cut]);
  }
});
