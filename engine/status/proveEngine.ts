/*
 * Brings the engine up step by step: bridge, availability, initialization, camera, filter package,
 * face models, then the loop and a timer that polls its stats. Before a slow step it reports a
 * status, and whatever throws along the way ends in one catch as `error`, so the last status still
 * names the step that failed. The abort signal is looked at between steps, and the driver, camera
 * and timer each hang their own cleanup on it.
 */
import { messageOf } from '../../base/messageOf';
import { getNativeBridge } from '../../bridge/engine/getNativeBridge';
import type { EngineLoopStats } from '../../bridge/engine/kelvraNative';
import { NativePreviewDriver } from '../driver/nativePreviewDriver';

export interface EngineReport {
  readonly status: string;
  readonly glRenderer?: string;
  readonly stats?: EngineLoopStats;
  readonly error?: string;
}

type Report = (change: Partial<EngineReport>) => void;

const pollMs = 500;
const cameraRequest: MediaStreamConstraints = {
  audio: false,
  video: { width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 60 } },
};

/** Goes from the bridge to a running loop and reports each step; an abort lets go of everything. */
export async function proveEngine(
  video: HTMLVideoElement,
  canvas: HTMLCanvasElement,
  signal: AbortSignal,
  report: Report,
): Promise<void> {
  try {
    const driver = await startEngine(canvas, report);
    if (signal.aborted) return;
    signal.addEventListener('abort', () => void driver.stop());
    await bringUp(driver, video, signal, report);
  } catch (error) {
    // After an abort nobody is waiting for the outcome, and a step cut short by the cleanup may
    // fail just because of it.
    if (!signal.aborted) report({ error: messageOf(error) });
  }
}

async function startEngine(canvas: HTMLCanvasElement, report: Report) {
  const bridge = getNativeBridge();
  if (!bridge) {
    throw new Error(
      'kelvraNative is missing: this page is not running inside the desktop program.',
    );
  }
  report({ status: 'checking native engine…' });
  const { available, reason } = await bridge.available();
  if (!available) throw new Error(`native engine unavailable: ${reason || 'unknown'}`);
  const driver = new NativePreviewDriver(bridge, canvas);
  report({ status: 'initializing engine…' });
  await driver.init();
  report({ glRenderer: driver.glRenderer });
  return driver;
}

async function bringUp(
  driver: NativePreviewDriver,
  video: HTMLVideoElement,
  signal: AbortSignal,
  report: Report,
): Promise<void> {
  report({ status: 'opening camera…' });
  const stream = await openCamera();
  const stopCamera = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  // A listener added after the abort is never called, so a stream that arrives late has to be
  // stopped by hand. Otherwise the camera would stay on.
  if (signal.aborted) return stopCamera();
  signal.addEventListener('abort', stopCamera);
  video.srcObject = stream;
  // `play` returns a promise that rejects when playback is interrupted; the empty handler keeps
  // that from surfacing as an unhandled rejection.
  video.play().catch(() => {});

  report({ status: 'loading package…' });
  const filter = await fetchFile('/bunny_face.kelvra', 'bunny_face.kelvra');
  await driver.loadFilter(new Blob([filter as BlobPart]));
  if (signal.aborted) return;

  report({ status: 'loading face models…' });
  const { missing } = await driver.loadModels((name) =>
    fetchFile(`/models/kelvra/${name}.kmdl`, name),
  );
  // Missing models don't end the run: the error is shown while the later steps go on.
  if (missing.length > 0) report({ error: `models missing: ${missing.join(', ')}` });
  if (signal.aborted) return;

  report({ status: 'rendering' });
  await driver.start(video, { mirror: true });
  // The abort listener may have called `stop` while `start` was still under way, so it is called
  // again now that `start` is through.
  if (signal.aborted) return driver.stop();
  const timer = setInterval(() => {
    driver.stats().then(
      (stats) => report({ stats }),
      () => {},
    );
  }, pollMs);
  signal.addEventListener('abort', () => clearInterval(timer));
}

async function openCamera(): Promise<MediaStream> {
  try {
    return await navigator.mediaDevices.getUserMedia(cameraRequest);
  } catch (error) {
    throw new Error(`camera: ${messageOf(error)}`);
  }
}

async function fetchFile(address: string, name: string): Promise<Uint8Array> {
  const response = await fetch(address);
  // `fetch` resolves for a 404 too. Without this check the body of an error page would go to the
  // engine as a package or model.
  if (!response.ok) throw new Error(`${name}: HTTP ${response.status}`);
  return new Uint8Array(await response.arrayBuffer());
}
