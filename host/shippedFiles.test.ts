/*
 * Checks how request paths map to files on disk, and how whole and partial requests for a ten-byte
 * clip are answered. The clip lies in a folder of its own under dist, so it is reached by the same
 * route as the built page.
 */
import { writeFileSync } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { app } from 'electron';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { answerFileRequest, shippedFilePath } from './shippedFiles';

const folder = join(app.getAppPath(), 'dist', 'shipped-files-test');
beforeAll(async () => {
  await mkdir(folder, { recursive: true });
  writeFileSync(join(folder, 'clip.mp4'), '0123456789');
});
afterAll(() => rm(folder, { recursive: true }));

const ask = async (path: string, range?: string) => {
  const response = await answerFileRequest(
    new Request(`kelvra://studio/${path}`, { headers: range ? { range } : {} }),
  );
  return [response.status, response.headers.get('content-range'), await response.text()];
};

test('only the shipped folders are served', () => {
  const program = app.getAppPath();
  expect(shippedFilePath('/index.html')).toBe(join(program, 'dist/index.html'));
  expect(shippedFilePath('/templates/a%20b/x.png')).toBe(join(program, 'templates/a b/x.png'));
  // The ".." is resolved before the first part is compared, so this no longer counts as a
  // templates path and lands in dist.
  expect(shippedFilePath('/templates/../package.json')).toBe(join(program, 'dist/package.json'));
  // Decoding turns %2F into a slash, and normalizing can't climb above the leading one: what
  // remains is dist/etc/passwd.
  expect(shippedFilePath('/..%2F..%2Fetc/passwd')?.startsWith(join(program, 'dist'))).toBe(true);
  // The last escape is cut short, so decoding throws.
  expect(shippedFilePath('/%E0%A4%A')).toBeNull();
});

test('players may ask for a part of a clip', async () => {
  const clip = 'shipped-files-test/clip.mp4';
  expect(await ask(clip)).toEqual([200, null, '0123456789']);
  expect(await ask(clip, 'bytes=2-4')).toEqual([206, 'bytes 2-4/10', '234']);
  expect(await ask(clip, 'bytes=7-')).toEqual([206, 'bytes 7-9/10', '789']);
  expect(await ask(clip, 'bytes=-2')).toEqual([206, 'bytes 8-9/10', '89']);
  // The last byte is number 9, so nothing starts at 10.
  expect(await ask(clip, 'bytes=10-')).toEqual([416, 'bytes */10', '']);
  expect(await ask('missing')).toEqual([404, null, '']);
});
