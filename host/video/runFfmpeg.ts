/*
 * Runs FFmpeg as a child process and turns its output into progress and its exit into a settled
 * promise. Standard output carries only progress lines, standard error the reason for a failure.
 */
import { execFile, spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { promisify } from 'node:util';
import { endWithProgram } from '../endWithProgram';
import { resolveFfmpegPath } from './resolveFfmpegPath';

/**
 * `-y` overwrites without asking, which matters because the child has no input to answer from.
 */
const runnerArguments = '-hide_banner -loglevel error -progress pipe:1 -nostats -y'.split(' ');

/** Runs one FFmpeg job to its end; reports 1 only once the program has succeeded. */
export async function runFfmpeg(
  jobArguments: readonly string[],
  durationSeconds: number,
  onProgress: (fraction: number) => void = () => {},
): Promise<void> {
  const ffmpeg = spawn(resolveFfmpegPath(), [...runnerArguments, ...jobArguments], {
    stdio: ['ignore', 'pipe', 'pipe'],
    windowsHide: true,
  });
  const release = endWithProgram(() => ffmpeg.kill('SIGKILL'));
  // At least 1, so that a duration of zero does not divide by zero.
  const expectedMicroseconds = Math.max(1, durationSeconds * 1_000_000);
  createInterface({ input: ffmpeg.stdout }).on('line', (line) => {
    const written = /^out_time_us=(\d+)$/.exec(line)?.[1];
    if (written) onProgress(Math.min(0.99, Number(written) / expectedMicroseconds));
  });
  let errorText = '';
  // Decoding in the stream keeps a character whole when its bytes arrive in two pieces.
  ffmpeg.stderr.setEncoding('utf8').on('data', (text: string) => {
    errorText += text;
  });
  // `close` comes after the output streams have ended, so `errorText` is complete by then; `error`
  // covers a program that cannot start. A child ended by a signal gives null, which counts as a
  // failure.
  const code = await new Promise<number | null>((resolve, reject) => {
    ffmpeg.on('error', reject).on('close', resolve);
  }).finally(release);
  if (code !== 0) throw new Error(errorText.trim() || `Preview encoder stopped with code ${code}.`);
  onProgress(1);
}

/** Some builds of FFmpeg lack libwebp; says so before any work is done. */
export async function requireWebpEncoder(): Promise<void> {
  const { stdout } = await promisify(execFile)(resolveFfmpegPath(), ['-hide_banner', '-encoders'], {
    windowsHide: true,
  });
  // The name must stand alone between spaces, so `libwebp_anim` by itself is not enough.
  if (!/\slibwebp\s/.test(stdout)) {
    throw new Error(
      'This FFmpeg cannot write WebP files: it was built without libwebp. ' +
        'Install one that has it, or name its executable in KELVRA_FFMPEG.',
    );
  }
}
