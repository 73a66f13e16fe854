import { eventOrLimit } from '../../base/eventOrLimit';

/** Nothing is decoded at the very end of a video. */
const unreachableSeconds = 0.05;
const toleranceSeconds = 0.01;
const seekLimitMs = 10_000;
const playLimitMs = 5_000;

/** A live camera has no end, and nowhere to seek to. */
export function isSeekable(video: HTMLVideoElement | undefined): video is HTMLVideoElement {
  return video !== undefined && Number.isFinite(video.duration);
}

/** Leaves the video paused at the time. */
export async function seekVideo(video: HTMLVideoElement, seconds: number): Promise<void> {
  video.pause();
  await moveTo(video, Math.min(seconds, video.duration - unreachableSeconds));
}

/** Waits until the playing video shows a later picture than now: it takes a while to get going. */
export function nextPictureOf(video: HTMLVideoElement): Promise<void> {
  const { currentTime } = video;
  return new Promise((resolve) => {
    const limit = setTimeout(resolve, playLimitMs);
    const look = (_now: number, { mediaTime }: VideoFrameCallbackMetadata) => {
      if (mediaTime <= currentTime) {
        video.requestVideoFrameCallback(look);
        return;
      }
      clearTimeout(limit);
      resolve();
    };
    video.requestVideoFrameCallback(look);
  });
}

/** Gives a function that brings the video back to where it is now, playing or paused. */
export function notePlayback(video: HTMLVideoElement | undefined): () => Promise<void> {
  if (!isSeekable(video)) return async () => {};
  const { currentTime } = video;
  const isPlaying = !video.paused && !video.ended;
  return async () => {
    await moveTo(video, currentTime);
    if (isPlaying) await video.play().catch(() => {});
    else video.pause();
  };
}

async function moveTo(video: HTMLVideoElement, seconds: number): Promise<void> {
  const target = Math.max(0, seconds);
  if (Math.abs(video.currentTime - target) <= toleranceSeconds) return;
  // A video that is closed meanwhile never arrives; the frame wait that follows reports it.
  const arrival = eventOrLimit(video, ['seeked', 'emptied'], seekLimitMs);
  video.currentTime = target;
  await arrival;
}
