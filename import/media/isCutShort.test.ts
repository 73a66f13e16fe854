/*
 * Makes one-second clips with ffmpeg, cuts them at chosen bytes and checks which cuts isCutShort
 * reports. The clips lie in one temporary folder, removed at the end. The tests for WebM and GIF
 * read files that the first test writes, so they can't run without it.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { resolveFfmpegPath } from '../../host/video/resolveFfmpegPath';
import { isCutShort } from './isCutShort';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
afterAll(() => rmSync(folder, { recursive: true }));

test.each(['mp4', 'mov', 'webm', 'gif'])(
  'half a clip is told from a whole one: %s',
  async (kind) => {
    const path = join(folder, `clip.${kind}`);
    const source = ['-f', 'lavfi', '-i', 'testsrc=size=96x54:rate=12:duration=1'];
    // As for the web, with what the file holds noted at its start.
    const options = ['mp4', 'mov'].includes(kind) ? ['-movflags', '+faststart'] : [];
    execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, ...options, path]);
    const bytes = readFileSync(path);
    expect(await isCutShort(new Blob([bytes]))).toBe(false);
    expect(await isCutShort(new Blob([bytes, new Uint8Array(20)]))).toBe(false);
    // In a film, these letters read as a box of type "load" with a huge length. It ends beyond the
    // file but is not one of the boxes that a film needs, so it doesn't count.
    expect(await isCutShort(new Blob([bytes, 'Downloaded from a friendly place']))).toBe(false);
    expect(await isCutShort(new Blob([bytes.subarray(0, bytes.length / 2)]))).toBe(true);
  },
);

test('a WebM may lack its list of pictures, but none of them', async () => {
  const bytes = readFileSync(join(folder, 'clip.webm'));
  // These four bytes open the list that follows the pictures.
  const list = bytes.lastIndexOf(Buffer.from([0x1c, 0x53, 0xbb, 0x6b]));
  const isCutAt = (end: number) => isCutShort(new Blob([bytes.subarray(0, end)]));
  expect(await isCutAt(bytes.length - 1)).toBe(false);
  // The four bytes of the list's name are enough to show that the pictures before it are complete.
  expect(await isCutAt(list + 4)).toBe(false);
  expect(await isCutAt(list - 1)).toBe(true);
});

test('a GIF may lack its end mark, but nothing of its last picture', async () => {
  const bytes = readFileSync(join(folder, 'clip.gif'));
  const lastTiming = bytes.lastIndexOf(Buffer.from([0x21, 0xf9, 4]));
  const isCutAt = (end: number) => isCutShort(new Blob([bytes.subarray(0, end)]));
  expect(await isCutAt(bytes.length - 1)).toBe(false);
  // This takes the zero that closes the last picture's data along with the end mark.
  expect(await isCutAt(bytes.length - 2)).toBe(true);
  // The timing block is 8 bytes long, so the file ends exactly behind it, with a picture announced
  // but absent.
  expect(await isCutAt(lastTiming + 8)).toBe(true);
});

test('a film whose list of pictures was to follow them is cut short without it', async () => {
  const path = join(folder, 'camera.mp4');
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=96x54:rate=12:duration=1'];
  execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, path]);
  const bytes = readFileSync(path);
  // A box's length stands in the 4 bytes before its type.
  const list = bytes.indexOf('moov') - 4;
  // At the first two ends the list is absent or too short to be read as a box, so mdat stands
  // without moov. At the third, moov is seen but ends beyond the file.
  for (const end of [list, list + 10, list + 100]) {
    expect(await isCutShort(new Blob([bytes.subarray(0, end)]))).toBe(true);
  }
});

test('a stream that notes no length is cut short where one of its parts is', async () => {
  const path = join(folder, 'stream.webm');
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=96x54:rate=12:duration=1', '-live', '1'];
  execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, path]);
  const bytes = readFileSync(path);
  expect(await isCutShort(new Blob([bytes]))).toBe(false);
  expect(await isCutShort(new Blob([bytes, 'Downloaded from a friendly place']))).toBe(false);
  // The stream as a whole tells no length, so only the part that the cut runs through can give it
  // away.
  expect(await isCutShort(new Blob([bytes.subarray(0, bytes.length / 2)]))).toBe(true);
});

test('a recording that notes no length counts as whole', async () => {
  for (const path of [
    'host/export/fixtures/recorded.webm',
    'import/media/fixtures/portrait.webm',
  ]) {
    // The path serves as the message, to show which recording failed.
    expect(await isCutShort(new Blob([readFileSync(path)])), path).toBe(false);
  }
});
