/*
 * Builds small files by hand, each with ID3 tags in front, and checks that the sound is found from
 * the bytes alone and that such tags are cut off before WAV and FLAC data.
 */
import { expect, test } from 'vitest';
import { encodeWav16 } from './encodeWav16';
import { holdsSound, withoutForeignTags } from './soundData';

test.each([
  ['128 kbit/s at 44.1 kHz', [0xff, 0xfb, 0x90], 417],
  ['with padding', [0xff, 0xfb, 0x92], 418],
  ['64 kbit/s at 22.05 kHz', [0xff, 0xf3, 0x80], 208],
  ['64 kbit/s at 11.025 kHz', [0xff, 0xe3, 0x80], 417],
])('finds the frames of an MP3 file behind its tag: %s', (_, header, length) => {
  // The last four bytes give the tag's size, seven bits in each: 1 * 128 + 2 = 130 bytes after
  // these ten, so the sound starts at 140.
  const tag = [...new TextEncoder().encode('ID3'), 4, 0, 0, 0, 0, 1, 2];
  const file = new Uint8Array(tag.length + 130 + 2 * length);
  file.set(tag);
  file.set(header, tag.length + 130);
  expect(holdsSound(file)).toBe(false);
  // One header alone doesn't count as sound. The second must stand exactly one frame length after
  // the first, which checks the computed length to the byte.
  file.set(header, tag.length + 130 + length);
  expect(holdsSound(file)).toBe(true);
});

test.each([
  ['WAV', encodeWav16(new Int16Array(8), 8000, 1)],
  ['FLAC', new Uint8Array([...new TextEncoder().encode('fLaC'), ...new Uint8Array(60)])],
])('finds a %s file behind its tags, which players of it may not know', (_, sound) => {
  const tag = [...new TextEncoder().encode('ID3'), 4, 0];
  const title = [...tag, 0, 0, 0, 0, 1, 7];
  // Flag 16 announces a footer of ten more bytes, so this tag takes 10 + 1 + 10 = 21 bytes and the
  // one before it 11.
  const titleWithFooter = [...tag, 16, 0, 0, 0, 1, 7, ...new Uint8Array(10)];
  const tagged = new Uint8Array([...title, ...titleWithFooter, ...sound]);
  expect(holdsSound(tagged)).toBe(true);
  expect(withoutForeignTags(tagged)).toEqual(sound);
});
