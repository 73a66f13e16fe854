// Draws the picture and the video that the engine preview offers as samples, into public/preview.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { frameCount, framesPerSecond } from './previewSamples/performance.mjs';
import { findProgram } from './systemPrograms.mjs';

const folder = fileURLToPath(new URL('../public/preview/', import.meta.url));
const only = process.argv[2];

mkdirSync(folder, { recursive: true });
const browser = await chromium.launch({ executablePath: findProgram('chromium') });
try {
  const page = await browser.newPage();
  const {
    outputFiles: [script],
  } = await build({
    entryPoints: [fileURLToPath(new URL('previewSamples/drawFrame.mjs', import.meta.url))],
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'samples',
  });
  await page.addScriptTag({ content: script.text });
  /** @type {(frame: number | 'photo', quality: number) => Promise<Buffer>} */
  const draw = async (frame, quality) =>
    Buffer.from(
      await page.evaluate((request) => globalThis.samples.drawFrame(...request), [frame, quality]),
      'base64',
    );
  writeFileSync(`${folder}model-photo.jpg`, await draw('photo', 0.9));
  if (only !== 'photo') await writeVideo(draw);
} finally {
  await browser.close();
}

async function writeVideo(draw) {
  const encoder = spawn(
    findProgram('ffmpeg') ?? 'ffmpeg',
    // biome-ignore format: one option with its value a line
    [
      '-y', '-loglevel', 'error',
      '-f', 'image2pipe', '-framerate', `${framesPerSecond}`, '-c:v', 'mjpeg', '-i', '-',
      '-c:v', 'libx264', '-preset', 'veryslow', '-tune', 'animation', '-crf', '21',
      // Short runs between key frames, because an export jumps to its poster's time.
      '-g', `${framesPerSecond}`,
      '-vf', 'scale=out_color_matrix=bt709:out_range=tv', '-pix_fmt', 'yuv420p',
      '-colorspace', 'bt709', '-color_primaries', 'bt709', '-color_trc', 'bt709',
      '-movflags', '+faststart',
      `${folder}model-video.mp4`,
    ],
    { stdio: ['pipe', 'inherit', 'inherit'] },
  );
  const end = once(encoder, 'exit');
  for (let frame = 0; frame < frameCount; frame += 1) {
    if (!encoder.stdin.write(await draw(frame, 0.95))) await once(encoder.stdin, 'drain');
  }
  encoder.stdin.end();
  const [code] = await end;
  if (code !== 0) throw new Error(`FFmpeg ended with code ${code}.`);
}
