import type { NativePreviewDriver } from '../driver/nativePreviewDriver';
import type { PreviewInput } from '../preview/openPreviewSource';
import { unlessAborted } from '../preview/unlessAborted';
import type { PreviewCapture, PreviewCaptureRequest } from '../previewCapture';
import type { FrameSize } from '../useEnginePreview';
import { encodePoster } from './encodePoster';
import { recordCanvas } from './recordCanvas';
import { recordingTempo } from './tempo';
import { isSeekable, nextPictureOf, notePlayback, seekVideo } from './videoPosition';

const trailLimitMs = 10_000;

/** The running preview, as far as a capture needs it. */
export interface CaptureStage {
  readonly driver: NativePreviewDriver;
  readonly canvas: HTMLCanvasElement;
  readonly input: PreviewInput;
  /** Aborts when the preview stops. */
  readonly signal: AbortSignal;
  readonly mirror: boolean;
  readonly realtimeSize: FrameSize;
  /** In the source's own shape, whatever the preview is cut to. */
  readonly highSize: FrameSize;
  /** Pictures that the filter has to draw until it looks as it will. */
  readonly settlingPictures: number;
  /** Has the engine draw at the size, and waits for a frame. */
  restartAt(size: FrameSize): Promise<void>;
  /** Forgets what has happened in the filter: reactions, clips, trails and a game's score. */
  restartFilter(): Promise<void>;
}

/** Takes a poster, and a recording when one is asked for, and leaves the preview as it was. */
export async function capturePreview(
  request: PreviewCaptureRequest,
  stage: CaptureStage,
): Promise<PreviewCapture> {
  const { driver, input, signal } = stage;
  const restorePlayback = notePlayback(input.video);
  await driver.setCapturing(true);
  try {
    return await captureAtSize(request, stage);
  } finally {
    await driver.setCapturing(false);
    if (!signal.aborted) await restorePlayback();
  }
}

async function captureAtSize(
  request: PreviewCaptureRequest,
  stage: CaptureStage,
): Promise<PreviewCapture> {
  const { driver, input, signal, realtimeSize } = stage;
  const isHigh = request.quality === 'high' && input.mediaType !== 'camera';
  const size = isHigh ? stage.highSize : realtimeSize;
  if (isSize(driver, size)) {
    await driver.waitForFrame();
    return takeMedia(request, stage);
  }
  try {
    await stage.restartAt(size);
    return await takeMedia(request, stage);
  } finally {
    if (!signal.aborted && !isSize(driver, realtimeSize)) {
      await stage.restartAt(realtimeSize);
    }
  }
}

async function takeMedia(
  { durationSeconds, posterTimeSeconds, quality, onProgress }: PreviewCaptureRequest,
  stage: CaptureStage,
): Promise<PreviewCapture> {
  const { driver, canvas, input, signal } = stage;
  const { video } = input;
  const settle = await matteSettler(stage);
  // Not awaited: a preview that closes meanwhile never plays.
  const play = () => void video?.play().catch(() => {});
  const seek = async (seconds: number) => {
    if (isSeekable(video)) await seekVideo(video, seconds);
  };

  const { width, height } = canvas;
  if (!(durationSeconds > 0)) {
    await seek(posterTimeSeconds);
    await settle?.();
    let hasShortTrails = false;
    if (stage.settlingPictures > 0) {
      // Only what moves leaves a trail.
      play();
      hasShortTrails = !(await letTrailsBuildUp(stage));
      await seek(posterTimeSeconds);
    }
    // What is on its way may show the source or the filter as it was.
    await driver.waitForFrame({ next: true });
    signal.throwIfAborted();
    const png = await encodePoster(canvas);
    onProgress?.(1);
    return { webm: new Uint8Array(), png, width, height, durationSeconds: 0, hasShortTrails };
  }
  const pace = await driver.measurePace();
  const tempo = input.mediaType === 'camera' ? 1 : recordingTempo(pace);
  await driver.setCapturing(true, tempo);
  if (video) video.playbackRate = tempo;
  const media = await recordCanvas(canvas, {
    durationSeconds,
    posterTimeSeconds,
    bitsPerSecond: quality === 'high' ? 12_000_000 : 6_000_000,
    tempo,
    signal,
    onProgress,
    begin: async () => {
      await seek(0);
      // A matte settles in the filter that is recorded; without one, no time passes in it before.
      if (!settle) await driver.waitForFrame({ next: true });
      await stage.restartFilter();
      await settle?.();
      play();
      if (isSeekable(video)) await unlessAborted(nextPictureOf(video), signal);
      // The engine is some frames behind its source.
      await driver.waitForFrame({ next: true });
      signal.throwIfAborted();
    },
  }).finally(() => {
    if (video) video.playbackRate = 1;
  });
  onProgress?.(1);
  return { ...media, width, height, durationSeconds, picturesPerSecond: pace / tempo };
}

/** Comes after the matte has settled, which draws other pictures. False when there was no time. */
async function letTrailsBuildUp({ driver, settlingPictures }: CaptureStage): Promise<boolean> {
  // Where graphics are too slow for that, a short trail is better than no picture.
  const options = { next: true, frames: settlingPictures + 1, timeoutMs: trailLimitMs };
  return driver.waitForFrame(options).then(
    () => true,
    () => false,
  );
}

/** What lets the person's or the hair's matte settle; a live camera never stops settling. */
async function matteSettler({ driver, input, mirror }: CaptureStage) {
  if (input.mediaType === 'camera') return undefined;
  const { matte, hair } = await driver.requirements();
  if (!matte && !hair) return undefined;
  return async () => {
    try {
      await driver.prewarmSegmentation(input.element, { mirror });
    } catch (error) {
      // It may have stopped on its black frames.
      await driver.stop();
      await driver.start(input.element, { mirror });
      throw error;
    }
  };
}

const isSize = (driver: NativePreviewDriver, { width, height }: FrameSize) =>
  driver.width === width && driver.height === height;
