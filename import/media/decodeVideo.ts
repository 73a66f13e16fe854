/*
 * Turns videos into PNG frames, either by seeking through a video element in the page or through
 * the host's encoder where there is one. Both ways share the same rule for how many frames a span
 * gets and how fast they play. The page path hands each drawn frame to a callback and waits for it
 * before seeking on. Probing reads just size and duration, and a measurer keeps a video open to
 * weigh single frames until it is disposed of.
 */
import type { ImageSize } from '../../base/imageSize';
import { messageOf } from '../../base/messageOf';
import { type ClipSource, videoImportMaxFrames } from './clipSource';
import { extractFramesViaHost, hasNativeSequenceEncoder, type SequenceOptions } from './hostFrames';
import { openVideo, seekTo, waitForFirstData } from './openVideo';
import { canvasOf, encodePng, PngFrames } from './pngFrames';
import { evenSize } from './sequenceFrameSize';
import { videoFailure } from './videoFailure';

export interface VideoSampling {
  readonly fps?: number;
  readonly maxFrames?: number;
  /** Limits the longer side, in pixels. */
  readonly maxEdge?: number | null;
  readonly startSeconds?: number;
  readonly endSeconds?: number;
}

export interface VideoSample extends ImageSize {
  /** Of the sampled range, in seconds. */
  readonly duration: number;
  readonly frameCount: number;
  /** At which the frames take as long as the range. */
  readonly fps: number;
}

/**
 * The index counts from 0, while the progress reported further down counts finished frames from 1.
 */
export interface FramePlace {
  readonly index: number;
  readonly count: number;
}

/** How many frames a span gets, and how fast they play: capped ones lie further apart than asked for. */
function spreadFrames(span: number, fps: number, maxFrames: number) {
  // Seven seconds at 24 fps want 168 frames; capped at 120 they play at 17.14 fps and still last
  // seven seconds. A span shorter than one frame gets none and keeps the asked rate, so nothing is
  // divided by zero.
  const wanted = Math.floor(span * fps);
  const count = Math.min(wanted, maxFrames);
  return { count, rate: wanted > count ? Number((count / span).toPrecision(4)) : fps };
}

/** Draws frames from all over the range, one after another. */
export async function sampleVideoFrames(
  file: Blob,
  takeFrame: (canvas: OffscreenCanvas, place: FramePlace) => Promise<void>,
  sampling: VideoSampling = {},
): Promise<VideoSample> {
  const { fps = 24, maxFrames = videoImportMaxFrames, maxEdge } = sampling;
  const opened = await openVideo(file, 'auto', 'Failed to load video');
  const { video, duration } = opened;
  try {
    if (!opened.width || !opened.height) throw await videoFailure(file, 'Invalid video dimensions');
    const longer = Math.max(opened.width, opened.height);
    // Only ever shrinks: 1920×1080 with a limit of 960 is scaled by 0.5, and a video within the
    // limit keeps its size.
    const { width, height } =
      maxEdge && longer > maxEdge ? evenSize(opened, maxEdge / longer) : opened;
    const start = Math.min(Math.max(sampling.startSeconds ?? 0, 0), duration);
    // Held between start and duration, so the span can't be negative. Asking for 8 to 20 seconds
    // of a 10 second video gives 8 to 10.
    const end = Math.min(Math.max(sampling.endSeconds ?? duration, start), duration);
    const span = end - start;
    const { count, rate } = spreadFrames(span, fps, maxFrames);

    // One canvas serves all frames, so a callback must have read it by the time its promise
    // resolves.
    const { canvas, context } = canvasOf(width, height);
    await waitForFirstData(video);
    for (let index = 0; index < count; index += 1) {
      // Places begin at the start and stop short of the end: four frames over 8 to 10 seconds lie
      // at 8, 8.5, 9 and 9.5.
      await seekTo(video, start + (index / count) * span);
      context.drawImage(video, 0, 0, width, height);
      await takeFrame(canvas, { index, count });
    }
    return { width, height, duration: span, frameCount: count, fps: rate };
  } finally {
    // Also reached when a seek or the callback fails, so the video is not left open.
    opened.close();
  }
}

export async function decodeVideoToPngFrames(
  file: Blob,
  sampling?: VideoSampling,
  onProgress?: (done: number, count: number) => Promise<void>,
): Promise<{ readonly frames: readonly Uint8Array[]; readonly info: VideoSample }> {
  const pngs = new PngFrames();
  const takeFrame = async (canvas: OffscreenCanvas, { index, count }: FramePlace) => {
    await pngs.add(canvas);
    // Reported only once the frame is encoded, and awaited, so a slow listener holds up the next
    // frame.
    await onProgress?.(index + 1, count);
  };
  const info = await sampleVideoFrames(file, takeFrame, sampling);
  return { frames: pngs.frames, info };
}

/** The host's own reason is a log that tells an author nothing of a broken download. */
export const framesFromHost = (clip: Blob, source: ClipSource, options: SequenceOptions) =>
  extractFramesViaHost(source, options).catch(async (error) => {
    throw await videoFailure(clip, messageOf(error));
  });

/** All of a clip at its own size. The host takes a fraction of the time that seeking in the page does. */
export async function decodeWholeClip(
  clip: File,
  onProgress: (done: number, count: number) => Promise<void>,
): Promise<{ readonly frames: readonly Uint8Array[]; readonly info: VideoSample }> {
  if (!hasNativeSequenceEncoder()) return decodeVideoToPngFrames(clip, {}, onProgress);
  const { duration, ...size } = await probeVideo(clip);
  // The same rate and cap that the page path uses by default, so a clip gets the same plan either
  // way.
  const { count, rate: fps } = spreadFrames(duration, 24, videoImportMaxFrames);
  const source = { bytes: new Uint8Array(await clip.arrayBuffer()), fileName: clip.name };
  const range = { startSeconds: 0, endSeconds: duration, maxFrames: count };
  const options = { ...range, fps, lines: null, compression: 'lossless' } as const;
  // A clip too short for a single frame never reaches the host.
  const frames = count > 0 ? await framesFromHost(clip, source, options) : [];
  // Counts the frames that came back, not those planned.
  return { frames, info: { ...size, duration, frameCount: frames.length, fps } };
}

const notAVideo = 'The file could not be opened as a video.';

export async function probeVideo(file: Blob): Promise<ImageSize & { readonly duration: number }> {
  const opened = await openVideo(file, 'metadata', notAVideo);
  const { width, height, duration } = opened;
  // Closed before the check, so a file without a picture is released too.
  opened.close();
  if (!width || !height) throw await videoFailure(file, 'The file has no readable video track.');
  return { width, height, duration };
}

export interface VideoMeasurer {
  /** The bytes that one frame takes as PNG. */
  measure(size: ImageSize, atSeconds: number): Promise<number>;
  dispose(): void;
}

/**
 * The video stays open between measurements, which spares loading it for each one; the caller has
 * to dispose of it.
 */
export async function openVideoMeasurer(file: Blob): Promise<VideoMeasurer> {
  const { video, duration, close } = await openVideo(file, 'auto', notAVideo);
  await waitForFirstData(video);
  return {
    // All calls move the same video, so one has to finish before the next begins.
    measure: async ({ width, height }, atSeconds) => {
      await seekTo(video, Math.min(Math.max(atSeconds, 0), duration));
      // A canvas for each call, as the size may differ every time.
      const { canvas, context } = canvasOf(width, height);
      context.drawImage(video, 0, 0, width, height);
      return (await encodePng(canvas)).byteLength;
    },
    dispose: close,
  };
}
