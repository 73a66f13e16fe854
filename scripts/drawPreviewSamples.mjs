// Draws the picture and the video that the engine preview offers as samples, into public/preview.
// Without a graphics card this takes some twenty minutes.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { findProgram } from './systemPrograms.mjs';

const folder = fileURLToPath(new URL('../public/preview/', import.meta.url));

mkdirSync(folder, { recursive: true });
// A video that is still being written must not be taken for the sample.
const scratch = mkdtempSync(join(tmpdir(), 'preview-samples-'));
const browser = await chromium.launch({
  executablePath: findProgram('chromium'),
  args: ['--no-sandbox', '--enable-unsafe-swiftshader'],
});
try {
  const page = await browser.newPage();
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL('previewSamples/drawFrame.ts', import.meta.url))],
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'samples',
  });
  await page.addScriptTag({ content: outputFiles[0]?.text });
  /** @param {string} expression */
  const ask = (expression) => page.evaluate(`samples.${expression}`);
  /** @param {string} request */
  const draw = async (request) => Buffer.from(String(await ask(`drawFrame(${request})`)), 'base64');

  writeFileSync(`${folder}model-photo.jpg`, await draw('"photo", 0.9'));
  const rate = Number(await ask('framesPerSecond'));
  const videoPath = join(scratch, 'model-video.mp4');
  const video = encodeVideo(rate, videoPath);
  const count = Number(await ask('frameCount'));
  for (let frame = 0; frame < count; frame += 1) await video.add(await draw(`${frame}, 0.95`));
  await video.end();
  copyFileSync(videoPath, `${folder}model-video.mp4`);
} finally {
  await browser.close();
  rmSync(scratch, { recursive: true, force: true });
}

/**
 * @param {number} rate
 * @param {string} path
 */
function encodeVideo(rate, path) {
  const encoder = spawn(
    findProgram('ffmpeg') ?? 'ffmpeg',
    // biome-ignore format: one option with its value a line
    [
      '-y', '-loglevel', 'error',
      '-f', 'image2pipe', '-framerate', `${rate}`, '-c:v', 'mjpeg', '-i', '-',
      '-c:v', 'libx264', '-preset', 'slow', '-crf', '26',
      // Short runs between key frames, because an export jumps to its poster's time.
      '-g', `${rate}`,
      '-vf', 'scale=in_color_matrix=bt601:in_range=pc:out_color_matrix=bt709:out_range=tv',
      '-pix_fmt', 'yuv420p',
      '-colorspace', 'bt709', '-color_primaries', 'bt709', '-color_trc', 'bt709',
      '-movflags', '+faststart',
      path,
    ],
    { stdio: ['pipe', 'inherit', 'inherit'] },
  );
  const exit = once(encoder, 'exit');
  return {
    /** @param {Buffer} picture */
    add: async (picture) => {
      if (!encoder.stdin.write(picture)) await once(encoder.stdin, 'drain');
    },
    end: async () => {
      encoder.stdin.end();
      const [code] = await exit;
      if (code !== 0) throw new Error(`FFmpeg ended with code ${code}.`);
    },
  };
}
