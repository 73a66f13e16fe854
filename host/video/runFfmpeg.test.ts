/*
 * Checks how the FFmpeg runner reports progress and failures, mostly with small shell scripts in
 * the encoder's place. `installEncoder` writes such a script and points `KELVRA_FFMPEG` at it; the
 * setting is undone after each test.
 */
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requireWebpEncoder, runFfmpeg } from './runFfmpeg';

// Encoders take their time on a busy machine.
vi.setConfig({ testTimeout: 60_000 });

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

/** An encoder that writes what a test needs. */
function installEncoder(script: string) {
  const path = join(folder, 'ffmpeg');
  writeFileSync(path, `#!/bin/sh\n${script}\n`);
  chmodSync(path, 0o755);
  vi.stubEnv('KELVRA_FFMPEG', path);
}

async function progressOf(script: string) {
  installEncoder(script);
  const fractions: number[] = [];
  // Three seconds are 3,000,000 microseconds, the amount that the fractions refer to.
  await runFfmpeg([], 3, (fraction) => fractions.push(fraction));
  return fractions;
}

test('reads progress from lines in pieces and stays below 1 until the end', async () => {
  // The pause splits one line over two writes: joined, 1,500,000 of 3,000,000 gives 0.5. `N/A` and
  // the line starting with `x` do not count, 9,000,000 is held at 0.99, and 1 follows the
  // successful exit.
  const output = `
    printf 'out_time_us=N/A\\nout_time_us=15'; sleep 0.1
    printf '00000\\r\\nxout_time_us=9\\nout_time_us=9000000\\n'`;
  expect(await progressOf(output)).toEqual([0.5, 0.99, 1]);
});

test('fails with what the encoder said, or with its exit code', async () => {
  await expect(progressOf('echo " no such codec " >&2; exit 1')).rejects.toThrow(/^no such codec$/);
  await expect(progressOf('exit 3')).rejects.toThrow('Preview encoder stopped with code 3.');
  vi.stubEnv('KELVRA_FFMPEG', join(folder, 'missing'));
  await expect(runFfmpeg([], 1)).rejects.toThrow('KELVRA_FFMPEG names no file');
  // An empty setting counts as none, so the search goes on, here along a path without programs.
  vi.stubEnv('KELVRA_FFMPEG', '');
  vi.stubEnv('PATH', join(folder, 'none'));
  await expect(runFfmpeg([], 1)).rejects.toThrow('The preview encoder is missing');
});

test('notices an encoder without WebP', async () => {
  // Has to pass with the machine's own FFmpeg, before the script takes its place.
  await requireWebpEncoder();
  installEncoder('echo " V..... libx264  H.264"');
  await expect(requireWebpEncoder()).rejects.toThrow('built without libwebp');
});
