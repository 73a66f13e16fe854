import { defaultManifest } from '../../document/manifest/defaultManifest';
import { encryptKelvraPackage } from '../../document/package/kelvraCodec';
import { launchStudio, type Studio } from '../../e2e/launch';
import { measure } from '../../scripts/benchHarness';

const size = { width: 720, height: 1280 };
const filter = [...(await encryptKelvraPackage({ manifest: defaultManifest, assets: new Map() }))];

interface Run {
  readonly width: number;
  readonly height: number;
  readonly frames: number;
}

/** Puts a picture with some detail and an empty canvas into the page. */
function prepare(studio: Studio): Promise<number> {
  return studio.measureInPage(async ({ width, height }) => {
    const drawing = document.createElement('canvas');
    Object.assign(drawing, { width, height });
    const context = drawing.getContext('2d');
    for (let at = 0; context && at < 400; at += 1) {
      context.fillStyle = `hsl(${at * 37} 80% 50%)`;
      context.fillRect((at * 131) % width, (at * 197) % height, 90, 60);
    }
    const picture = new Image();
    picture.id = 'bench-source';
    picture.src = drawing.toDataURL();
    await picture.decode();
    const [ours, bare] = ['bench-ours', 'bench-bare'].map((id) =>
      Object.assign(document.createElement('canvas'), { id, width, height }),
    );
    document.body.append(picture, ours ?? '', bare ?? '');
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
  }, size);
}

function timeLoop(studio: Studio): Promise<number> {
  const run = async ({ width, height, frames, filter }: Run & { filter: number[] }) => {
    const native = window.kelvraNative;
    if (!native) throw new Error('The page has no engine bridge.');
    await native.init();
    await native.loadPackage(new Uint8Array(filter));
    await native.buildChain(width, height);
    const ids = { videoId: 'bench-source', canvasId: 'bench-ours' };
    const options = { ...ids, width, height, mirror: false, infer: false };
    const started = await native.startLoop(options);
    if (!started.ok) throw new Error(started.error);
    await native.waitForFrame({ frames: 5 });
    const start = performance.now();
    const painted = await native.waitForFrame({ next: true, frames });
    const elapsed = performance.now() - start;
    if (!painted.ok) throw new Error(painted.error);
    console.log(JSON.stringify(await native.getStats()));
    await native.stopLoop();
    return elapsed / frames;
  };
  return studio.measureInPage(run, { ...size, frames: 60, filter });
}

function timeDrawing(studio: Studio): Promise<number> {
  const run = async ({ width, height, frames }: Run) => {
    const canvas = document.getElementById('bench-bare') as HTMLCanvasElement;
    const picture = document.getElementById('bench-source') as HTMLImageElement;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('The page has no canvas.');
    const start = performance.now();
    for (let frame = 0; frame < frames; frame += 1) {
      context.drawImage(picture, 0, 0, width, height);
      await new Promise((resolve) => requestAnimationFrame(resolve));
    }
    context.getImageData(0, 0, 1, 1);
    return (performance.now() - start) / frames;
  };
  return studio.measureInPage(run, { ...size, frames: 60 });
}

const studio = await launchStudio();
await prepare(studio);
await measure('Preview: one frame through the stand-in engine, against drawing the picture', {
  ours: () => timeLoop(studio),
  bare: () => timeDrawing(studio),
  limit: 1.5,
});
if (process.env.SHOW) console.log(studio.log.slice(-3000));
await studio.close();
