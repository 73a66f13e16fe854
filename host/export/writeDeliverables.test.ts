/*
 * Runs whole exports with real encodings into a fresh parent folder and checks the files, the
 * progress and what a failure leaves behind. The shared request selects every output and is
 * rebuilt before each test; the cases spread it with small changes. Listing the parent folder also
 * reveals a staging folder that stayed, since hidden names are listed too.
 */
import { execFileSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ExportOutputs } from '../../bridge/hostRecords';
import { type Deliverables, writeDeliverables } from './writeDeliverables';

// Encoders take their time on a busy machine.
vi.setConfig({ testTimeout: 60_000 });

const recording = new Uint8Array(
  readFileSync(new URL('./fixtures/recorded.webm', import.meta.url)),
);
const nothing: ExportOutputs = { metadata: false, mp4: false, webp: false, gif: false, png: false };
const everything: ExportOutputs = { metadata: true, mp4: true, webp: true, gif: true, png: true };

let parent: string;
let request: Deliverables;
beforeEach(() => {
  parent = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  // The spaces around the id and the path, blanks and brackets in the video name are there to be
  // cleaned up: they come out as `glow` and `glow_My_clip_2.MP4`.
  request = {
    jobId: 'job',
    parentDirectory: parent,
    id: ' glow ',
    filter: [Uint8Array.of(75, 69), Uint8Array.of(76, 86)],
    metadata: '{"displayName":"Glöw"}',
    masterWebm: recording,
    posterPng: Uint8Array.of(137, 80),
    outputs: everything,
    overwrite: false,
    sourceVideoName: 'C:\\clips\\My clip (2).MP4',
    durationSeconds: 1.5,
  };
});
afterEach(() => rmSync(parent, { recursive: true }));

test('writes the package with real previews and steady progress', async () => {
  const values: number[] = [];
  const result = await writeDeliverables(request, ({ value }) => values.push(value));
  const folder = join(parent, 'glow');
  expect(result).toEqual({
    outputDirectory: folder,
    files: [
      'glow.kelvra',
      'glow_manifest.json',
      'glow_My_clip_2.MP4',
      'glow_preview_web.webp',
      'glow_preview.gif',
      'glow_preview.png',
    ],
  });
  expect(readdirSync(parent)).toEqual(['glow']);
  expect(readdirSync(folder).sort()).toEqual([...result.files].sort());
  expect(readFileSync(join(folder, 'glow_manifest.json'), 'utf8')).toBe(request.metadata);

  // Latin-1 turns each byte into one character, so binary headers can be compared as text.
  const start = (name: string, length: number) =>
    readFileSync(join(folder, name)).toString('latin1', 0, length);
  expect(start('glow_preview.gif', 6)).toBe('GIF89a');
  // Four size bytes stand between RIFF and WEBP, and an ANIM chunk marks the picture as animated.
  // The `s` flag lets the dots match bytes that happen to be line breaks.
  expect(start('glow_preview_web.webp', 100)).toMatch(/^RIFF.{4}WEBP.*ANIM/s);
  const probe = ['-v', 'error', '-show_entries', 'stream=codec_name,avg_frame_rate', '-of', 'csv'];
  const streams = execFileSync('ffprobe', [...probe, join(folder, 'glow_My_clip_2.MP4')]);
  // A rate of 30/1 shows that the frame duration added to the recording reached the encoder.
  expect(String(streams).trim()).toBe('stream,h264,30/1');

  // Equal to its own sorted copy means that progress did not step back.
  expect(values).toEqual(values.toSorted((a, b) => a - b));
  expect(values.at(-1)).toBe(1);
});

test('refuses a faulty request before it writes anything', async () => {
  // An empty poster has to be refused just like an absent one.
  const cases: [Partial<Deliverables>, string][] = [
    [{ id: '../up' }, 'The export id is not a safe folder name.'],
    [{ id: '-glow' }, 'The export id is not a safe folder name.'],
    [{ posterPng: new Uint8Array() }, 'The rendered preview poster is missing.'],
    [{ masterWebm: undefined }, 'The rendered preview recording is missing.'],
  ];
  for (const [change, reason] of cases) {
    await expect(writeDeliverables({ ...request, ...change }, () => {})).rejects.toThrow(reason);
  }
  expect(readdirSync(parent)).toEqual([]);
});

test('replaces only the files it was allowed to', async () => {
  const folder = join(parent, 'glow');
  const gif = join(folder, 'glow_preview.gif');
  mkdirSync(folder);
  writeFileSync(gif, 'old');
  // One taken name among the six is enough to refuse the whole export.
  await expect(writeDeliverables(request, () => {})).rejects.toThrow(
    'Already exists: glow_preview.gif. Turn on Replace existing files or choose another location.',
  );
  // The folder itself may exist: with no optional outputs the GIF isn't in the plan, so it neither
  // blocks the export nor gets replaced.
  const result = await writeDeliverables({ ...request, outputs: nothing }, () => {});
  expect(result.files).toEqual(['glow.kelvra']);
  expect(readFileSync(gif, 'utf8')).toBe('old');

  const outputs = { ...nothing, gif: true };
  await writeDeliverables({ ...request, outputs, overwrite: true }, () => {});
  expect(readFileSync(gif, 'latin1')).toMatch(/^GIF89a/);
});

test('a failed encoding leaves no trace', async () => {
  // Sixty bytes pass the check for an empty recording but can't be encoded, so the failure comes
  // when the staging folder already holds files.
  const broken = { ...request, masterWebm: recording.subarray(0, 60) };
  await expect(writeDeliverables(broken, () => {})).rejects.toThrow();
  expect(existsSync(join(parent, 'glow'))).toBe(false);
  expect(readdirSync(parent)).toEqual([]);
});
