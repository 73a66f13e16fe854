import { execFileSync } from 'node:child_process';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import { encryptKelvraPackage } from '../../document/package/kelvraCodec';
import { launchStudio } from '../../e2e/launch';
import { measure } from '../../scripts/benchHarness';

interface Run {
  readonly source: string;
  readonly width: number;
  readonly height: number;
  readonly frames: number;
}

const size = { width: 720, height: 1280 };
const filter = [...(await encryptKelvraPackage({ manifest: defaultManifest, assets: new Map() }))];

/** A moving test picture as a data address. */
function drawMedia(type: string, ...options: string[]): string {
  const input = ['-f', 'lavfi', '-i', `testsrc2=size=${size.width}x${size.height}:rate=30`];
  const bytes = execFileSync('ffmpeg', ['-loglevel', 'error', ...input, ...options, '-'], {
    maxBuffer: 1 << 26,
  });
  return `data:${type};base64,${bytes.toString('base64')}`;
}

const studio = await launchStudio();

const addSources = async (media: { readonly picture: string; readonly video: string }) => {
  const picture = Object.assign(new Image(), { id: 'picture', src: media.picture });
  await picture.decode();
  const video = document.createElement('video');
  Object.assign(video, { id: 'video', muted: true, loop: true, src: media.video });
  document.body.append(picture, video);
  await video.play();
  // Frames follow each other as fast as they can be drawn.
  const queue = new MessageChannel();
  const waiting: FrameRequestCallback[] = [];
  queue.port1.onmessage = () => waiting.shift()?.(performance.now());
  window.requestAnimationFrame = (callback) => {
    waiting.push(callback);
    queue.port2.postMessage(0);
    return 0;
  };
  return 0;
};

const timeLoop = async ({ filter, source, ...run }: Run & { readonly filter: number[] }) => {
  const native = window.kelvraNative;
  if (!native) throw new Error('The page has no engine bridge.');
  const canvas = Object.assign(document.createElement('canvas'), { id: 'screen' });
  document.body.append(canvas);
  await native.init();
  await native.loadPackage(new Uint8Array(filter));
  await native.buildChain(run.width, run.height);
  const ids = { videoId: source, canvasId: 'screen' };
  const started = await native.startLoop({ ...ids, ...run, mirror: false, infer: false });
  if (!started.ok) throw new Error(started.error);
  await native.waitForFrame({ frames: 5 });
  const start = performance.now();
  const painted = await native.waitForFrame({ next: true, frames: run.frames, timeoutMs: 60_000 });
  const elapsed = performance.now() - start;
  await native.stopLoop();
  canvas.remove();
  if (!painted.ok) throw new Error(painted.error);
  return elapsed / run.frames;
};

/** Uploads and draws every frame, waiting for each as the loop does: a 2D canvas would skip some. */
const timeDrawing = async ({ source, width, height, frames }: Run) => {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  document.body.append(canvas);
  const gl = canvas.getContext('webgl2', { alpha: false, antialias: false, depth: false });
  if (!gl) throw new Error('The page has no WebGL2.');
  const program = gl.createProgram();
  const shaders = {
    [gl.VERTEX_SHADER]: `out vec2 uv;
      void main() {
        uv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
        gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
        uv.y = 1.0 - uv.y;
      }`,
    [gl.FRAGMENT_SHADER]: `precision mediump float;
      in vec2 uv;
      uniform sampler2D picture;
      out vec4 colour;
      void main() {
        colour = texture(picture, uv);
      }`,
  };
  for (const [type, text] of Object.entries(shaders)) {
    const shader = gl.createShader(Number(type));
    if (!shader) throw new Error('The page has no shaders.');
    gl.shaderSource(shader, `#version 300 es\n${text}`);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  gl.useProgram(program);
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  const picture = document.getElementById(source) as HTMLImageElement | HTMLVideoElement;
  const pixel = new Uint8Array(4);
  const start = performance.now();
  for (let frame = 0; frame < frames; frame += 1) {
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    await new Promise((resolve) => requestAnimationFrame(resolve));
  }
  const elapsed = performance.now() - start;
  if (pixel[0] === 0 && pixel[1] === 0 && pixel[2] === 0) throw new Error('Nothing was drawn.');
  canvas.remove();
  return elapsed / frames;
};

await studio.measureInPage(addSources, {
  picture: drawMedia('image/png', '-frames:v', '1', '-f', 'image2pipe', '-c:v', 'png'),
  video: drawMedia('video/webm', '-t', '2', '-f', 'webm', '-c:v', 'libvpx', '-b:v', '4M'),
});
for (const source of ['video', 'picture']) {
  const run = { ...size, source, frames: 60 };
  await measure(`Preview: a ${source} frame through the stand-in engine, against drawing it`, {
    ours: () => studio.measureInPage(timeLoop, { ...run, filter }),
    bare: () => studio.measureInPage(timeDrawing, run),
    limit: 1.5,
  });
}
await studio.close();
