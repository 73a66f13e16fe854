import type { ImageSize } from '../../base/imageSize';
import { isCutShort } from './isCutShort';
import { canvasOf } from './pngFrames';

export interface GifInfo extends ImageSize {
  /** In milliseconds. */
  readonly duration: number;
  readonly frameCount: number;
  readonly fps: number;
  readonly loop: boolean;
}

/** What players show a frame for that names no delay. */
const defaultDelayMs = 100;

/** Hands over each frame as the whole picture that a viewer would see, one after another. */
export async function decodeGifFrames(
  bytes: Uint8Array,
  takeFrame: (canvas: OffscreenCanvas) => Promise<void>,
): Promise<GifInfo> {
  const decoder = new ImageDecoder({ data: bytes as Uint8Array<ArrayBuffer>, type: 'image/gif' });
  try {
    await Promise.all([decoder.tracks.ready, decoder.completed]).catch(() => {});
    const { frameCount: listed = 0, repetitionCount = 0 } = decoder.tracks.selectedTrack ?? {};
    if (listed === 0) throw new Error('No frames found in GIF');
    let picture: ReturnType<typeof canvasOf> | undefined;
    let duration = 0;
    let frameCount = 0;
    for (; frameCount < listed; frameCount += 1) {
      const decoded = await decoder.decode({ frameIndex: frameCount }).catch(() => undefined);
      if (!decoded) {
        // Of half a file, the last frame is not all there.
        if (frameCount > 0 && (await isCutShort(new Blob([bytes as BlobPart])))) break;
        throw new Error('The GIF could not be decoded. The file may be damaged.');
      }
      const { image } = decoded;
      const { displayWidth: width, displayHeight: height } = image;
      picture ??= canvasOf(width, height);
      picture.context.clearRect(0, 0, width, height);
      picture.context.drawImage(image, 0, 0);
      duration += (image.duration ?? 0) / 1000 || defaultDelayMs;
      image.close();
      await takeFrame(picture.canvas);
    }
    const { width, height } = picture!.canvas;
    const fps = Math.round((frameCount / duration) * 10_000) / 10;
    return { width, height, duration, frameCount, fps, loop: repetitionCount !== 0 };
  } finally {
    decoder.close();
  }
}
