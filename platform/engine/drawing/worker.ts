/*
 * Runs the renderer and the trackers in a worker and answers the page's requests. Packages, game
 * calls, beauty and reshape changes and pictures form one chain of promises, so each sees the
 * renderer as the requests before it left it. Only tracking runs outside that chain: it starts
 * when a picture arrives, and the picture's turn waits for its findings before drawing.
 */
import { messageOf } from '../../../base/messageOf';
import { inferenceSize } from '../../../bridge/engine/sourceGeometry';
import { PackageReader, validateManifest } from '../../../document/package/kelvraCodec';
import { copyPicture } from '../copyPicture';
import type { EnginePicture, EngineReply, EngineRequest, GameCall } from '../engineMessages';
import { type Sighting, Trackers } from '../tracking/trackers';
import type { TrackedPicture } from '../tracking/trackingMessages';
import { FilterRenderer } from './renderer';

const reply = (message: EngineReply, transfer: Transferable[] = []) =>
  postMessage(message, { transfer });

const canvas = new OffscreenCanvas(1, 1);
const gl = canvas.getContext('webgl2', { antialias: true });
if (!gl) throw new Error('this computer offers no WebGL2 graphics');
const renderer = new FilterRenderer(gl, new URL('glue.wasm', globalThis.location.href).href);
const trackers = new Trackers(new URL('tracking.js', globalThis.location.href).href);

// Sent with reply itself, since answer stays silent once the context is lost.
canvas.addEventListener('webglcontextlost', () => reply({ kind: 'lost' }));

const packages = new PackageReader();

/** Pictures and packages take their turn, while the trackers already look at the next picture. */
let turn: Promise<void> = Promise.resolve();

globalThis.onmessage = ({ data }: MessageEvent<EngineRequest>) => {
  if (data.kind === 'open') {
    turn = turn.then(() => open(data.file));
  } else if (data.kind === 'game') {
    turn = turn.then(() => control(data.call));
  } else if (data.kind === 'beauty') {
    turn = turn.then(() => renderer.applyBeauty(data.ops));
  } else if (data.kind === 'reshape') {
    turn = turn.then(() => renderer.brushReshape(data.asset));
  } else {
    // Started here and not inside the turn, so the search runs while an earlier picture is still
    // being drawn.
    const tracked = track(data);
    turn = turn
      .then(async () => draw(data, await tracked))
      .catch((error) => answer({ kind: 'failed', reason: messageOf(error) }));
  }
};

/** Lost graphics answer for themselves: the page starts another worker and asks again. */
function answer(message: EngineReply, transfer?: Transferable[]): void {
  if (!gl?.isContextLost()) reply(message, transfer);
}

async function control([name, ...values]: GameCall): Promise<void> {
  const controls = renderer.game?.controls;
  // Without a running game the call is dropped. The await holds back later turns until the game
  // has dealt with it.
  if (controls) await (controls[name] as (...values: unknown[]) => unknown)(...values);
}

async function open(file: Blob): Promise<void> {
  try {
    const contents = await packages.next(file);
    // A sign of life before the long part: the link starts its count of silent checks afresh at
    // each reply.
    answer({ kind: 'read' });
    const { valid, errors } = validateManifest(contents.manifest);
    if (!valid) throw new Error(errors.join('; '));
    trackers.prepareFor(contents.manifest);
    await renderer.open(contents);
    const { notDrawn, broken } = renderer;
    answer({ kind: 'opened', notDrawn, broken });
  } catch (error) {
    // An array buffer that can't be allocated throws a RangeError, whose own words would tell the
    // user little.
    const isTooLarge = error instanceof RangeError;
    answer({ kind: 'refused', reason: isTooLarge ? 'the filter is too large' : messageOf(error) });
  }
}

async function track(picture: EnginePicture): Promise<Sighting> {
  // An untracked picture gets empty findings, so it is drawn as one without a face.
  return picture.isTracked ? trackers.look(smallCopy(picture)) : { findings: {}, ms: 0 };
}

/** Faces are found in a small picture, mirrored as the drawn one is. */
function smallCopy({ pixels, width, height, isMirrored }: EnginePicture): TrackedPicture {
  const size = inferenceSize({ width, height });
  const small = new Uint8ClampedArray(size.width * size.height * 4);
  copyPicture(pixels, { width, height }, new Uint8Array(small.buffer), size, isMirrored);
  return { pixels: small, ...size };
}

function draw(picture: EnginePicture, { findings, ms }: Sighting): void {
  const start = performance.now();
  const size = renderer.draw({ ...picture, findings });
  // The picture's own bytes go back with the result in them.
  const pixels = picture.pixels.subarray(0, size.width * size.height * 4);
  // Reading back waits for the graphics to finish, so the time taken below covers the real
  // drawing.
  renderer.read(pixels);
  const drawingMs = performance.now() - start;
  const { order } = picture;
  const output = {
    kind: 'drawn',
    order,
    pixels,
    ...size,
    landmarks: findings.face ?? null,
    sounds: renderer.sounds?.takeCommands() ?? [],
    hasGame: Boolean(renderer.game?.controls),
    gameEvents: renderer.game?.takeEvents() ?? [],
    notDrawn: renderer.notDrawn,
    broken: renderer.broken,
    trackingMs: ms,
    drawingMs,
  };
  // The transfer moves the whole buffer the picture came in, even if the result fills only its
  // start. No byte of it can be touched here afterwards.
  answer(output as EngineReply, [pixels.buffer]);
}
