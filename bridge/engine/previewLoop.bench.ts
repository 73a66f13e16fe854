/*
 * Compares the page's own time for a painted frame with a bare WebGL2 copy of the same video into
 * memory and back to a canvas. startFilter must run first: it adds the clip and the canvas, loads
 * the package and builds the chain, and both timings use its video. The functions run in the page
 * use just their argument and the page's globals.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join, relative } from 'node:path';
import { encryptKelvraPackage } from '../../document/package/kelvraCodec';
import { launchStudio } from '../../e2e/launch';
import { measure } from '../../scripts/benchHarness';

const template = 'templates/cat_ears';
const size = { width: 720, height: 1280 };

function packTemplate() {
  const paths = readdirSync(template, { recursive: true, encoding: 'utf8' })
    .map((name) => join(template, name))
    .filter((path) => statSync(path).isFile());
  const files = new Map(paths.map((path) => [relative(template, path), readFileSync(path)]));
  const manifest = JSON.parse(String(files.get('manifest.json')));
  // The manifest is handed over parsed, so it must not be among the assets as well; the preview
  // picture is left out of the package.
  for (const own of ['manifest.json', 'preview.jpg']) files.delete(own);
  return encryptKelvraPackage({ manifest, assets: files });
}

const studio = await launchStudio();

/** Plays the sample clip and runs the filter on it. */
const startFilter = async ({ width, height, filter }: typeof size & { filter: number[] }) => {
  const video = document.createElement('video');
  // Browsers let a muted video play without a click or key press.
  Object.assign(video, { id: 'clip', muted: true, loop: true, src: '/preview/model-video.mp4' });
  const canvas = Object.assign(document.createElement('canvas'), { id: 'screen' });
  document.body.append(video, canvas);
  await video.play();
  const native = window.kelvraNative;
  if (!native) throw new Error('The page has no engine bridge.');
  await native.init();
  await native.loadPackage(new Blob([new Uint8Array(filter)]));
  await native.buildChain(width, height);
  return 0;
};

/** The time that the page itself spends on a painted frame; the engine draws beside it. */
const timePage = async ({ width, height }: typeof size) => {
  const native = window.kelvraNative!;
  const request = window.requestAnimationFrame;
  let spent = 0;
  // Replaced before startLoop, so the loop's frame callbacks are timed from the first one on.
  // Other callbacks requested in the page meanwhile count too.
  window.requestAnimationFrame = (callback) =>
    request((now) => {
      const start = performance.now();
      callback(now);
      spent += performance.now() - start;
    });
  const ids = { videoId: 'clip', canvasId: 'screen' };
  const started = await native.startLoop({ ...ids, width, height, mirror: false, infer: true });
  if (!started.ok) throw new Error(started.error);
  const countPainted = async (frames: number) => {
    const painted = await native.waitForFrame({ next: true, frames, timeoutMs: 60_000 });
    if (!painted.ok) throw new Error(painted.error);
    return painted.paintedFrames;
  };
  // The first five painted frames are a warm-up; their time is thrown away by setting `spent` back
  // to 0.
  const before = await countPainted(5);
  spent = 0;
  // The count runs on through the loop, so the difference gives the frames really painted, which
  // may be more than 20 by the time the wait ends.
  const frames = (await countPainted(20)) - before;
  const perFrame = spent / frames;
  await native.stopLoop();
  // Put back so that the copying measured next doesn't run through the timer.
  window.requestAnimationFrame = request;
  return perFrame;
};

/** Takes the same picture out of the clip and puts it on a canvas again. */
const timeCopying = async ({ width, height }: typeof size) => {
  const video = document.querySelector('video')!;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  document.body.append(canvas);
  const gl = canvas.getContext('webgl2', { alpha: false, antialias: false })!;
  const framebuffer = gl.createFramebuffer();
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  const pixels = new Uint8Array(width * height * 4);
  const format = [gl.RGBA, gl.UNSIGNED_BYTE] as const;
  let spent = 0;
  const frames = 20;
  for (let frame = 0; frame < frames; frame += 1) {
    // The wait for the next frame lies outside the measured time.
    await new Promise((resolve) => requestAnimationFrame(resolve));
    const start = performance.now();
    // The way in: the video goes into the texture, which is attached to a framebuffer so that its
    // pixels can be read.
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, ...format, video);
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, framebuffer);
    const target = [gl.READ_FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D] as const;
    gl.framebufferTexture2D(...target, gl.getParameter(gl.TEXTURE_BINDING_2D), 0);
    gl.readPixels(0, 0, width, height, ...format, pixels);
    // The way out: the pixels go into the same texture, still attached for reading, and are
    // blitted to the canvas, which is the default draw target.
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, ...format, pixels);
    const area = [0, 0, width, height] as const;
    gl.blitFramebuffer(...area, ...area, gl.COLOR_BUFFER_BIT, gl.NEAREST);
    // Waits for the GPU, so that queued work is counted in this frame and not in a later one.
    gl.finish();
    spent += performance.now() - start;
  }
  // Skips each fourth byte, the alpha, which is 255 even in an opaque black picture and would hide
  // a failed copy.
  if (!pixels.some((level, at) => at % 4 < 3 && level > 0)) throw new Error('Nothing was copied.');
  canvas.remove();
  return spent / frames;
};

// The package is spread into plain numbers for the way into the page; startFilter makes bytes of
// them again.
await studio.measureInPage(startFilter, { ...size, filter: [...(await packTemplate())] });
await measure('Preview: the page’s part of a frame of Cat Ears, against copying it in and out', {
  ours: () => studio.measureInPage(timePage, size),
  bare: () => studio.measureInPage(timeCopying, size),
  limit: 2,
});
await studio.close();
