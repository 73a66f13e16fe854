import type { DecodedGif, GifAnswer } from './gifWorker';

/**
 * The pictures that a viewer of the GIF sees, as PNG files. A worker encodes them: the page would wait
 * for an idle moment before each frame, which takes seconds while the 3D view draws.
 */
export async function decodeGifToPngFrames(bytes: Uint8Array): Promise<DecodedGif> {
  const worker = new Worker(new URL('./gifWorker.ts', import.meta.url), { type: 'module' });
  try {
    const answer = await new Promise<GifAnswer>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<GifAnswer>) => resolve(data);
      worker.onerror = ({ message }) =>
        reject(new Error(message || 'The GIF could not be decoded.'));
      worker.postMessage(bytes);
    });
    if ('error' in answer) throw new Error(answer.error);
    return answer;
  } finally {
    worker.terminate();
  }
}
