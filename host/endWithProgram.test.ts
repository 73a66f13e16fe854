/*
 * Bundles a small program with esbuild, runs it as a real process and checks that quitting in
 * mid-job stops its encoder and empties its temporary folder. A shell script takes the place of
 * FFmpeg and keeps touching one file, so that file is its sign of life. The program waits for this
 * sign, starts a large file replacement and quits once a `.tmp` file shows, so that both jobs are
 * under way at that moment.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { build } from 'esbuild';
import { expect, onTestFinished, test } from 'vitest';

const program = `
  import { existsSync, readdirSync } from 'node:fs';
  import { setTimeout as wait } from 'node:timers/promises';
  import { replaceFile } from './files/replaceFile';
  import { extractSequence } from './video/extractSequence';
  const { TMPDIR, BEAT } = process.env;
  extractSequence({ video: new Uint8Array(9), fileName: 'a.mp4', startSeconds: 0, endSeconds: 1 });
  while (!existsSync(BEAT)) await wait(5);
  replaceFile(TMPDIR + '/saved', [new Uint8Array(2 ** 26)]);
  while (!readdirSync(TMPDIR).some((name) => name.endsWith('.tmp'))) await wait(1);
  process.exit();`;

/** Shows for a while that it lives. */
const encoder = '#!/bin/sh\nfor _ in $(seq 100); do touch "$BEAT"; sleep 0.1; done\n';

test('a program that quits in the middle of a job leaves neither encoder nor files', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = (name: string) => join(folder, name);
  writeFileSync(path('ffmpeg'), encoder, { mode: 0o755 });
  mkdirSync(path('jobs'));
  await build({
    stdin: { contents: program, resolveDir: import.meta.dirname },
    outfile: path('program.mjs'),
    bundle: true,
    platform: 'node',
    format: 'esm',
  });

  const settings = {
    KELVRA_FFMPEG: path('ffmpeg'),
    TMPDIR: path('jobs'),
    BEAT: path('beat'),
  };
  // Returns once the program has exited, so its exit handlers have run before the folder is
  // listed.
  execFileSync(process.execPath, [path('program.mjs')], { env: { ...process.env, ...settings } });
  expect(readdirSync(path('jobs'))).toEqual([]);
  // A last beat may have been under way when the encoder ended.
  const isAlive = async () => {
    rmSync(path('beat'), { force: true });
    // The script beats every 0.1 seconds, so one still running would bring the file back several
    // times within this wait.
    await wait(500);
    return existsSync(path('beat'));
  };
  expect((await isAlive()) && (await isAlive())).toBe(false);
});
