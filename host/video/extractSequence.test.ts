/*
 * Runs real FFmpeg jobs on a generated two-second clip and checks the frames, the failures, the
 * cleaning up and the argument list. The clip is made once and shared, and its folder also serves
 * as the jobs' temporary folder, so that anything left behind shows up beside it. Tests spread
 * their changes over `clip`.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { VideoSequenceRequest } from '../../bridge/hostRecords';
import { extractionArguments, extractSequence } from './extractSequence';
import { resolveFfmpegPath } from './resolveFfmpegPath';

// Encoders take their time on a busy machine.
vi.setConfig({ testTimeout: 60_000 });

/**
 * Names no source on purpose: a test adds a path or bytes, and the case without either must fail.
 */
const clip: VideoSequenceRequest = {
  fileName: 'clip.mkv',
  startSeconds: 0,
  endSeconds: 1,
  fps: 12,
  maxFrames: 120,
  mode: 'lossless',
};

let folder: string;
let sourcePath: string;
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  sourcePath = join(folder, 'clip.mkv');
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=96x54:rate=24:duration=2'];
  execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, sourcePath]);
  // Set after the clip's folder exists, since `tmpdir` reads this variable at each call on POSIX
  // systems.
  vi.stubEnv('TMPDIR', folder);
});
afterAll(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

/**
 * In a PNG, 8 bytes of signature, 8 of chunk header, 8 of width and height and 1 of bit depth come
 * before the colour type. Type 2 is RGB, type 3 a palette.
 */
const colourType = (png: Uint8Array) => png[25];
/**
 * The height follows the width at byte 20. The offset matters because a Node buffer may be a view
 * into a larger one.
 */
const heightOf = (png: Uint8Array) => new DataView(png.buffer, png.byteOffset).getUint32(20);

test('cuts a range into numbered frames of the wanted height and colours', async () => {
  const fromFile = await extractSequence({ ...clip, sourcePath, lines: 30 });
  if (!fromFile.success) throw new Error(fromFile.error);
  expect(fromFile.frames).toHaveLength(12);
  expect(heightOf(fromFile.frames[0]!)).toBe(30);
  expect(colourType(fromFile.frames[0]!)).toBe(2);

  const video = new Uint8Array(readFileSync(sourcePath));
  // Start and end coincide, which still has to give one frame. This call also covers a source
  // given as bytes.
  const still = await extractSequence({ ...clip, video, endSeconds: 0, mode: 'palette' });
  if (!still.success) throw new Error(still.error);
  expect(still.frames.map(colourType)).toEqual([3]);
});

test('a sample gives only the size of one frame', async () => {
  for (const mode of ['lossless', 'palette'] as const) {
    const sample = await extractSequence({ ...clip, sourcePath, mode, sampleOnly: true });
    expect(sample).toEqual({ success: true, sampleBytes: expect.any(Number), frames: [] });
  }
});

test('every failure is a result with its reason', async () => {
  // The clip ends after two seconds, so a range from 50 to 51 is valid but empty.
  const cases: [Partial<VideoSequenceRequest>, string][] = [
    [{}, 'No video source was supplied.'],
    [{ sourcePath, startSeconds: 50, endSeconds: 51 }, 'ffmpeg produced no frames'],
    [{ video: Uint8Array.of(1, 2, 3) }, 'Invalid data'],
  ];
  for (const [change, reason] of cases) {
    const result = await extractSequence({ ...clip, ...change });
    expect(result).toEqual({ success: false, error: expect.stringContaining(reason) });
  }
});

test('jobs leave no folders behind', async () => {
  await extractSequence({ ...clip, sourcePath });
  await extractSequence({ ...clip, video: Uint8Array.of(1, 2, 3) });
  // One job succeeded and one failed; neither may leave its folder.
  expect(readdirSync(folder)).toEqual(['clip.mkv']);
});

test('asks FFmpeg for the right part of the clip', () => {
  const asked = (change: Partial<VideoSequenceRequest>) =>
    extractionArguments({ ...clip, ...change }, 'in', 'out').join(' ');
  // 2.4 s at 10 frames a second make 24 frames, and a start of 0 adds no `-ss`.
  expect(asked({ endSeconds: 2.4, fps: 10, lines: 720 })).toBe(
    '-t 2.4 -i in -vf fps=10,scale=-2:720 -frames:v 24 -pix_fmt rgb24 ' +
      '-pred mixed -compression_level 9 out',
  );
  // 30 s at 10 frames a second would be 300 frames, so the limit of 120 applies.
  expect(asked({ endSeconds: 30, fps: 10 })).toContain('-frames:v 120');
  // A sample comes from the middle: 4 plus half of the 2 s span is 5. One frame needs no `-t`.
  expect(asked({ startSeconds: 4, endSeconds: 6, sampleOnly: true })).toMatch(/^-ss 5 -i in/);
  // Without an end, the palette would wait for the rest of the clip.
  expect(asked({ endSeconds: 0, mode: 'palette' })).toContain('fps=12,trim=end_frame=1,split');
  // In floating point, 0.1 + 0.2 exceeds 0.3 by about 5.6e-17; rounded to microseconds the span is
  // 0, so this is a single frame.
  expect(asked({ startSeconds: 0.3, endSeconds: 0.1 + 0.2 })).toMatch(/^-ss 0.3 -i in/);
});
