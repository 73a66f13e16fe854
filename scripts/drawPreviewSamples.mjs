// Draws the picture and the video that the engine preview offers as samples, into public/preview.
// Without a graphics card this takes some twenty minutes.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { findProgram } from './systemPrograms.mjs';

const folder = fileURLToPath(new URL('../public/preview/', import.meta.url));

const { outputFiles } = await build({
  entryPoints: [fileURLToPath(new URL('previewSamples/drawFrame.ts', import.meta.url))],
  bundle: true,
  write: false,
  format: 'iife',
  globalName: 'samples',
});

// Each browser draws in one thread of its own.
const browsers = await Promise.all(Array.from({ length: availableParallelism() }, startBrowser));
// A video that is still being written must not be taken for the sample.
const scratch = mkdtempSync(join(tmpdir(), 'preview-samples-'));
try {
  const artists = await Promise.all(browsers.map(openArtist));
  const [first] = artists;
  if (!first) throw new Error('No browser has started.');
  const rate = Number(await first.ask('framesPerSecond'));
  const pictures = Array(Number(await first.ask('frameCount')));
  writeFileSync(`${folder}model-photo.jpg`, await first.draw('"photo", 0.9'));
  const frames = pictures.keys();
  const drawFrames = async (/** @type {typeof first} */ { draw }) => {
    for (const frame of frames) pictures[frame] = await draw(`${frame}, 0.95`);
  };
  await Promise.all(artists.map(drawFrames));
  const video = join(scratch, 'model-video.mp4');
  await encodeVideo(pictures, rate, video);
  copyFileSync(video, `${folder}model-video.mp4`);
} finally {
  await Promise.all(browsers.map((browser) => browser.close()));
  rmSync(scratch, { recursive: true, force: true });
}

function startBrowser() {
  return chromium.launch({
    executablePath: findProgram('chromium'),
    args: ['--no-sandbox', '--enable-unsafe-swiftshader'],
  });
}

/** @param {import('playwright-core').Browser} browser */
async function openArtist(browser) {
  const page = await browser.newPage();
  await page.addScriptTag({ content: outputFiles[0]?.text });
  /** @param {string} expression */
  const ask = (expression) => page.evaluate(`samples.${expression}`);
  /** @param {string} request */
  const draw = async (request) => Buffer.from(String(await ask(`drawFrame(${request})`)), 'base64');
  return { ask, draw };
}

/**
 * @param {readonly Buffer[]} pictures
 * @param {number} rate
 * @param {string} path
 */
async function encodeVideo(pictures, rate, path) {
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
  for (const picture of pictures) {
    if (!encoder.stdin.write(picture)) await once(encoder.stdin, 'drain');
  }
  encoder.stdin.end();
  const [code] = await exit;
  if (code !== 0) throw new Error(`FFmpeg ended with code ${code}.`);
}
