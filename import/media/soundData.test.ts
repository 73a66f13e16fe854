import { expect, test } from 'vitest';
import { holdsSound } from './soundData';

test.each([
  ['128 kbit/s at 44.1 kHz', [0xff, 0xfb, 0x90], 417],
  ['with padding', [0xff, 0xfb, 0x92], 418],
  ['64 kbit/s at 22.05 kHz', [0xff, 0xf3, 0x80], 208],
  ['64 kbit/s at 11.025 kHz', [0xff, 0xe3, 0x80], 417],
])('finds the frames of an MP3 file behind its tag: %s', (_, header, length) => {
  const tag = [...new TextEncoder().encode('ID3'), 4, 0, 0, 0, 0, 1, 2];
  const file = new Uint8Array(tag.length + 130 + 2 * length);
  file.set(tag);
  file.set(header, tag.length + 130);
  expect(holdsSound(file)).toBe(false);
  file.set(header, tag.length + 130 + length);
  expect(holdsSound(file)).toBe(true);
});
