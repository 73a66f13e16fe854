import { eventOrLimit } from '../../base/eventOrLimit';
import { attachHidden } from '../driver/hiddenElement';
import {
  bundledPreviewSamples,
  cameraConstraints,
  type PreviewMediaType,
  type PreviewSourceState,
  previewSourceMediaType,
} from '../previewSource';
import { unlessAborted } from './unlessAborted';

/** A camera, video or picture that the engine can draw from. */
export interface PreviewInput {
  readonly mediaType: PreviewMediaType;
  readonly element: HTMLVideoElement | HTMLImageElement;
  /** The element when it plays. */
  readonly video: HTMLVideoElement | undefined;
  /** Called when the camera is unplugged. */
  onLost?: () => void;
  /** Lets go of the camera and of the file. */
  close(): void;
}

export type SourceChoice = Pick<PreviewSourceState, 'kind' | 'deviceId' | 'media'>;

const metadataLimitMs = 4000;

export function isSameSource(a: SourceChoice, b: SourceChoice): boolean {
  if (a.kind !== b.kind) return false;
  if (a.kind === 'camera') return a.deviceId === b.deviceId;
  // A mirrored window gets new bytes with every message.
  return a.media?.name === b.media?.name && a.media?.data.length === b.media?.data.length;
}

/** An aborted opening fails at once, and lets go of a camera that arrives later. */
export function openPreviewSource(
  choice: SourceChoice,
  signal: AbortSignal,
): Promise<PreviewInput> {
  const mediaType = previewSourceMediaType(choice.kind);
  if (mediaType === 'camera') return openCamera(choice.deviceId, signal);
  return mediaType === 'video' ? openVideo(choice, signal) : openPicture(choice, signal);
}

/** Its pixels across and down; 0 while unknown. */
export function inputSize({ element }: PreviewInput) {
  return element instanceof HTMLVideoElement
    ? { width: element.videoWidth, height: element.videoHeight }
    : { width: element.naturalWidth, height: element.naturalHeight };
}

/** In place of the browser's own words, which tell an author little. */
const cameraProblems = new Map([
  ['NotFoundError', 'No camera was found. Connect one, or choose another source in the top bar.'],
  [
    'NotAllowedError',
    'Studio may not use the camera. Allow it in the system settings, or choose another source in the top bar.',
  ],
  ['NotReadableError', 'The camera can’t be read. Another program may be using it.'],
]);

async function openCamera(deviceId: string | null, signal: AbortSignal): Promise<PreviewInput> {
  const request = navigator.mediaDevices
    .getUserMedia(cameraConstraints(deviceId))
    .catch((error: Error) => {
      throw cameraProblems.has(error.name) ? new Error(cameraProblems.get(error.name)) : error;
    });
  const stream = await unlessAborted(request, signal, stopTracks);
  const video = newVideo();
  video.srcObject = stream;
  attachHidden(video);
  const close = () => {
    stopTracks(stream);
    video.srcObject = null;
    video.remove();
  };
  try {
    if (video.readyState < HTMLMediaElement.HAVE_METADATA) {
      await unlessAborted(eventOrLimit(video, ['loadedmetadata'], metadataLimitMs), signal);
    }
  } catch (error) {
    close();
    throw error;
  }
  video.play().catch(() => {});
  const input: PreviewInput = { mediaType: 'camera', element: video, video, close };
  for (const track of stream.getTracks()) track.onended = () => input.onLost?.();
  return input;
}

async function openVideo(choice: SourceChoice, signal: AbortSignal): Promise<PreviewInput> {
  const file = addressOf(choice, 'a video');
  const video = newVideo();
  video.loop = true;
  video.src = file.url;
  // The engine driver would attach it only while its loop runs, and a removed video stops playing.
  attachHidden(video);
  const close = () => {
    video.pause();
    video.remove();
    video.removeAttribute('src');
    video.load();
    file.release();
  };
  try {
    await unlessAborted(video.play().catch(file.refuse), signal);
  } catch (error) {
    close();
    throw error;
  }
  return { mediaType: 'video', element: video, video, close };
}

async function openPicture(choice: SourceChoice, signal: AbortSignal): Promise<PreviewInput> {
  const file = addressOf(choice, 'an image');
  const picture = new Image();
  picture.src = file.url;
  try {
    await unlessAborted(picture.decode().catch(file.refuse), signal);
  } catch (error) {
    file.release();
    throw error;
  }
  return { mediaType: 'image', element: picture, video: undefined, close: file.release };
}

function addressOf({ kind, media }: SourceChoice, what: string) {
  // The browser's own words don't name the file.
  const refuseAs = (name: string) => (): never => {
    throw new Error(
      `“${name}” can’t be played. It is damaged, or of a kind that Studio can’t read.`,
    );
  };
  if (kind === 'sample-image' || kind === 'sample-video') {
    const { name, url } = bundledPreviewSamples[kind];
    const address = new URL(url, document.baseURI).href;
    return { url: address, release: () => {}, refuse: refuseAs(name) };
  }
  if (!media) throw new Error(`Choose ${what} first.`);
  const url = URL.createObjectURL(
    new Blob([media.data as Uint8Array<ArrayBuffer>], { type: media.mime }),
  );
  return { url, release: () => URL.revokeObjectURL(url), refuse: refuseAs(media.name) };
}

function newVideo(): HTMLVideoElement {
  const video = document.createElement('video');
  video.muted = true;
  video.playsInline = true;
  return video;
}

function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
