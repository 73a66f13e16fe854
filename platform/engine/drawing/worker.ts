import { messageOf } from '../../../base/messageOf';
import { inferenceSize } from '../../../bridge/engine/sourceGeometry';
import { decryptKelvraPackage, validateManifest } from '../../../document/package/kelvraCodec';
import { copyPicture } from '../copyPicture';
import type { EnginePicture, EngineReply, EngineRequest } from '../engineMessages';
import { TrackerWorker } from '../tracking/tracker';
import type { TrackedPicture } from '../tracking/trackingMessages';
import { FilterRenderer } from './renderer';

const reply = (message: EngineReply, transfer: Transferable[] = []) =>
  postMessage(message, { transfer });

const canvas = new OffscreenCanvas(1, 1);
const gl = canvas.getContext('webgl2', { alpha: false, antialias: false, depth: false });
if (!gl) throw new Error('this computer offers no WebGL2 graphics');
const renderer = new FilterRenderer(gl);
const trackerAddress = new URL('tracking.js', globalThis.location.href).href;
const faceTracker = new TrackerWorker(trackerAddress, 'face');

/** Pictures and packages take their turn, while the trackers already look at the next picture. */
let turn: Promise<void> = Promise.resolve();

globalThis.onmessage = ({ data }: MessageEvent<EngineRequest>) => {
  if (data.kind === 'open') {
    turn = turn.then(() => open(data.bytes));
  } else {
    const tracked = track(data);
    turn = turn
      .then(async () => draw(data, await tracked))
      .catch((error) => reply({ kind: 'failed', reason: messageOf(error) }));
  }
};

async function open(bytes: Uint8Array): Promise<void> {
  try {
    const contents = await decryptKelvraPackage(bytes);
    const { valid, errors } = validateManifest(contents.manifest);
    if (!valid) throw new Error(errors.join('; '));
    await renderer.open(contents);
    reply({ kind: 'opened', notDrawn: renderer.notDrawn });
  } catch (error) {
    reply({ kind: 'refused', reason: messageOf(error) });
  }
}

async function track(picture: EnginePicture) {
  if (!picture.isTracked) return { face: null, ms: 0 };
  const { finding, ms } = await faceTracker.look(smallCopy(picture));
  return { face: finding, ms };
}

/** Faces are found in a small picture, mirrored as the drawn one is. */
function smallCopy({ pixels, width, height, isMirrored }: EnginePicture): TrackedPicture {
  const size = inferenceSize({ width, height });
  const small = new Uint8ClampedArray(size.width * size.height * 4);
  copyPicture(pixels, { width, height }, new Uint8Array(small.buffer), size, isMirrored);
  return { pixels: small, ...size };
}

function draw(picture: EnginePicture, { face, ms }: Awaited<ReturnType<typeof track>>): void {
  const start = performance.now();
  const size = renderer.draw({ ...picture, findings: { face } });
  // The picture's own bytes go back with the result in them.
  const pixels = picture.pixels.subarray(0, size.width * size.height * 4);
  renderer.read(pixels);
  const drawingMs = performance.now() - start;
  const { order } = picture;
  const output = {
    kind: 'drawn',
    order,
    pixels,
    ...size,
    landmarks: face,
    trackingMs: ms,
    drawingMs,
  };
  reply(output as EngineReply, [pixels.buffer]);
}
