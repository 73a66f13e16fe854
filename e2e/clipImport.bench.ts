import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { extractionArguments } from '../host/video/extractSequence';
import { runFfmpeg } from '../host/video/runFfmpeg';
import { measure } from '../scripts/benchHarness';
import { launchStudio } from './launch';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-bench-clip-'));
const clip = join(folder, 'clip.mp4');
const request = {
  sourcePath: clip,
  fileName: 'clip.mp4',
  startSeconds: 0,
  endSeconds: 4,
  fps: 12,
  lines: 1280,
  maxFrames: 120,
  mode: 'lossless',
} as const;
await runFfmpeg(['-f', 'lavfi', '-i', 'testsrc2=size=1080x1920:rate=30:duration=4', clip], 4);

let run = 0;
function extractAlone(): Promise<unknown> {
  run += 1;
  const target = join(folder, `${run}`);
  mkdirSync(target);
  return runFfmpeg(extractionArguments(request, clip, join(target, 'frame%06d.png')), 4);
}

const studio = await launchStudio();
await measure('Clip import: 48 frames into the page, against FFmpeg alone', {
  ours: () =>
    studio.measureInPage(async (wanted) => {
      const start = performance.now();
      const answer = await window.hostApi?.extractVideoSequence(wanted);
      if (!answer?.success || answer.frames.length !== 48) throw new Error('Frames were lost.');
      return performance.now() - start;
    }, request),
  bare: extractAlone,
  runs: 3,
  limit: 1.5,
});
await studio.close();
rmSync(folder, { recursive: true, force: true });
