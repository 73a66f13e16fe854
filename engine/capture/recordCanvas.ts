import { pause } from '../../base/pause';
import { encodePoster } from './encodePoster';
import { restoreTempo } from './tempo';

export interface CanvasRecording {
  readonly durationSeconds: number;
  readonly posterTimeSeconds: number;
  readonly bitsPerSecond: number;
  /** Below 1 the clip plays slowly while it is recorded, and the recording gets its own pace back. */
  readonly tempo: number;
  /** Ends the recording early, as a failure. */
  readonly signal: AbortSignal;
  readonly onProgress?: (fraction: number) => void;
  /** Settles when the canvas shows what the recording begins with, and moves on from there. */
  begin(): Promise<void>;
}

const framesPerSecond = 30;
const chunkMs = 250;
const progressMs = 100;
const encoderLimitMs = 15_000;
const recordingTypes = ['video/webm;codecs=vp9', 'video/webm;codecs=vp8', 'video/webm'];

/** Records what the canvas shows as WebM, and takes the poster on the way. */
export async function recordCanvas(canvas: HTMLCanvasElement, recording: CanvasRecording) {
  if (typeof canvas.captureStream !== 'function' || typeof MediaRecorder === 'undefined') {
    throw new Error('This Studio build cannot record the preview canvas.');
  }
  const type = recordingTypes.find((name) => MediaRecorder.isTypeSupported(name));
  if (!type) throw new Error('No supported preview recording codec is available.');
  await recording.begin();

  const stream = canvas.captureStream(framesPerSecond);
  const recorder = new MediaRecorder(stream, {
    mimeType: type,
    videoBitsPerSecond: recording.bitsPerSecond,
  });
  try {
    const webm = collectChunks(recorder, type);
    recorder.start(chunkMs);
    const png = await Promise.race([posterWhileRecording(canvas, recording), webm.failure]);
    await Promise.race([webm.begin, webm.failure]);
    recorder.stop();
    const recorded = await Promise.race([webm.end, webm.failure]);
    return { webm: restoreTempo(recorded, recording.tempo), png };
  } finally {
    if (recorder.state !== 'inactive') recorder.stop();
    for (const track of stream.getTracks()) track.stop();
  }
}

/** `begin` settles with the first bytes: a busy machine's encoder may need longer than a short clip. */
function collectChunks(recorder: MediaRecorder, type: string) {
  const chunks: Blob[] = [];
  const failure = new Promise<never>((_, reject) => {
    const fail = () => reject(new Error('Preview recording failed.'));
    recorder.addEventListener('error', fail);
    recorder.addEventListener('stop', () => chunks.length === 0 && fail());
  });
  const begin = new Promise<void>((resolve) => {
    recorder.addEventListener('dataavailable', ({ data }) => {
      if (data.size === 0) return;
      chunks.push(data);
      resolve();
    });
    recorder.addEventListener('start', () => setTimeout(resolve, encoderLimitMs));
  });
  const end = new Promise<Uint8Array>((resolve) => {
    recorder.addEventListener('stop', async () => {
      resolve(new Uint8Array(await new Blob(chunks, { type }).arrayBuffer()));
    });
  });
  return { begin, end, failure };
}

/** Lasts as long as the recording should. */
async function posterWhileRecording(
  canvas: HTMLCanvasElement,
  { durationSeconds, posterTimeSeconds, tempo, signal, onProgress }: CanvasRecording,
): Promise<Uint8Array> {
  const totalMs = (Math.max(1, durationSeconds) * 1000) / tempo;
  const posterMs = Math.max(100, Math.min(totalMs - 50, (posterTimeSeconds * 1000) / tempo));
  const start = performance.now();
  let poster: Promise<Uint8Array> | undefined;
  for (let elapsed = 0; elapsed < totalMs; elapsed = performance.now() - start) {
    signal.throwIfAborted();
    if (!poster && elapsed >= posterMs) {
      poster = encodePoster(canvas);
      // Its failure is reported at the end.
      poster.catch(() => {});
    }
    onProgress?.(Math.min(0.99, elapsed / totalMs));
    // Wakes for the poster's own moment too, which may lie within the last step.
    const next = poster ? totalMs : posterMs;
    await pause(Math.min(progressMs, Math.max(0, next - elapsed)));
  }
  return poster ?? encodePoster(canvas);
}
