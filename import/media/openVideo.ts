import { eventOrLimit } from '../../base/eventOrLimit';
import type { ImageSize } from '../../base/imageSize';
import { pause } from '../../base/pause';
import { videoFailure } from './videoFailure';

export interface OpenedVideo extends ImageSize {
  readonly video: HTMLVideoElement;
  /** In seconds; 0 when it can't be found out. */
  readonly duration: number;
  close(): void;
}

const firstDataLimitMs = 5000;
const seekLimitMs = 2000;
const pictureLimitMs = 250;
const closeEnoughSeconds = 0.001;

/** An unseen player for the file; fails with the given words when it is no video. */
export async function openVideo(
  file: Blob,
  preload: 'auto' | 'metadata',
  failure: string,
): Promise<OpenedVideo> {
  const url = URL.createObjectURL(file);
  const video = Object.assign(document.createElement('video'), {
    muted: true,
    playsInline: true,
    preload,
  });
  const close = () => {
    video.removeAttribute('src');
    video.load();
    URL.revokeObjectURL(url);
  };
  try {
    await new Promise<void>((resolve, reject) => {
      video.onloadedmetadata = () => resolve();
      video.onerror = () => videoFailure(file, failure).then(reject);
      video.src = url;
    });
    const duration = await findDuration(video);
    return { video, width: video.videoWidth, height: video.videoHeight, duration, close };
  } catch (error) {
    close();
    throw error;
  }
}

/** Recorders write no length into their files; it shows once the player has looked for the end. */
async function findDuration(video: HTMLVideoElement): Promise<number> {
  if (video.duration === Number.POSITIVE_INFINITY) {
    const found = eventOrLimit(video, ['durationchange'], firstDataLimitMs);
    video.currentTime = Number.MAX_SAFE_INTEGER;
    await found;
    await seekTo(video, 0);
  }
  return Number.isFinite(video.duration) ? video.duration : 0;
}

/** A player that never answers doesn't hold up the import: it goes on with what is shown. */
export async function waitForFirstData(video: HTMLVideoElement): Promise<void> {
  if (hasData(video)) return;
  await eventOrLimit(video, ['loadeddata', 'error'], firstDataLimitMs);
}

export async function seekTo(video: HTMLVideoElement, seconds: number): Promise<void> {
  if (Math.abs(video.currentTime - seconds) < closeEnoughSeconds && hasData(video)) return;
  const arrival = eventOrLimit(video, ['seeked', 'error'], seekLimitMs);
  const picture = new Promise<void>((resolve) => {
    video.requestVideoFrameCallback(() => resolve());
  });
  video.currentTime = seconds;
  await arrival;
  // The player can report the place a moment before it shows its picture, and shows none past the last.
  await Promise.race([picture, pause(pictureLimitMs)]);
}

const hasData = (video: HTMLVideoElement) => video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
