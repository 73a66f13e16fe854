import { readdir, readFile, stat, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import type { VideoSequenceRequest, VideoSequenceResult } from '../../bridge/hostRecords';
import { refuseHugeSequence } from '../../import/media/clipSource';
import { failureMessage } from '../failureMessage';
import { inTemporaryFolder } from '../temporaryFolder';
import { runFfmpeg } from './runFfmpeg';

/** Cuts a range out of a video as PNG frames; every failure comes back in the result. */
export async function extractSequence(request: VideoSequenceRequest): Promise<VideoSequenceResult> {
  try {
    return await inTemporaryFolder(join(tmpdir(), 'kelvra-seq-'), (folder) =>
      extractInto(folder, request),
    );
  } catch (error) {
    return { success: false, error: failureMessage(error) };
  }
}

async function extractInto(
  folder: string,
  request: VideoSequenceRequest,
): Promise<VideoSequenceResult> {
  const input = request.sourcePath || (await writeInput(folder, request));
  const output = join(folder, 'frame%06d.png');
  await runFfmpeg(extractionArguments(request, input, output), Math.max(0.1, spanOf(request)));

  const frames = (await readdir(folder)).filter((name) => /^frame\d{6}\.png$/.test(name)).sort();
  const [first] = frames;
  if (!first) throw new Error('ffmpeg produced no frames from that range.');
  const sizeOf = async (name: string) => (await stat(join(folder, name))).size;
  if (request.sampleOnly) return { success: true, sampleBytes: await sizeOf(first), frames: [] };
  const sizes = await Promise.all(frames.map(sizeOf));
  refuseHugeSequence(sizes.reduce((sum, size) => sum + size, 0));
  const contents: Uint8Array[] = [];
  // One at a time: a long clip has more frames than a process may hold open files.
  for (const name of frames) contents.push(await readFile(join(folder, name)));
  return { success: true, frames: contents };
}

async function writeInput(folder: string, request: VideoSequenceRequest): Promise<string> {
  if (!request.video) throw new Error('No video source was supplied.');
  const input = join(folder, `in${extname(request.fileName) || '.mp4'}`);
  await writeFile(input, request.video);
  return input;
}

export function extractionArguments(
  request: VideoSequenceRequest,
  input: string,
  output: string,
): string[] {
  const span = spanOf(request);
  const start = request.startSeconds + (request.sampleOnly ? span / 2 : 0);
  const wanted = Math.round(span * request.fps);
  const frameCount = request.sampleOnly ? 1 : Math.max(1, Math.min(request.maxFrames, wanted));
  return [
    // Looking for the very start, too, fails where the clip's index is damaged.
    ...(start > 0 ? ['-ss', seconds(start)] : []),
    ...(takesOneFrame(request) ? [] : ['-t', seconds(span)]),
    ...['-i', input],
    ...['-vf', buildExtractionFilter(request)],
    ...['-frames:v', String(frameCount)],
    ...(request.mode === 'palette' ? [] : ['-pix_fmt', 'rgb24']),
    ...['-pred', 'mixed', '-compression_level', '9'],
    output,
  ];
}

function buildExtractionFilter(request: VideoSequenceRequest): string {
  const palette = request.mode === 'palette';
  return [
    `fps=${request.fps}`,
    // The palette is ready only at the end of its input, which must not be the rest of the clip.
    ...(palette && takesOneFrame(request) ? ['trim=end_frame=1'] : []),
    ...(request.lines ? [`scale=-2:${request.lines}`] : []),
    ...(palette
      ? ['split[a][b];[a]palettegen=max_colors=256[p];[b][p]paletteuse=dither=sierra2_4a']
      : []),
  ].join(',');
}

function takesOneFrame(request: VideoSequenceRequest): boolean {
  return Boolean(request.sampleOnly) || spanOf(request) === 0;
}

function spanOf({ startSeconds, endSeconds }: VideoSequenceRequest): number {
  return Math.max(0, toMicroseconds(endSeconds - startSeconds));
}

/** FFmpeg reads no exponents, which rounding residue such as 2e-16 would need. */
function seconds(value: number): string {
  return String(toMicroseconds(value));
}

function toMicroseconds(value: number): number {
  return Number(value.toFixed(6));
}
