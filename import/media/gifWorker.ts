/*
 * Decodes one GIF per message in a worker and answers with PNG frames and their info, or with an
 * error text.
 */
import { messageOf } from '../../base/messageOf';
import { decodeGifFrames, type GifInfo } from './decodeGif';
import { PngFrames } from './pngFrames';

export interface DecodedGif {
  readonly frames: readonly Uint8Array<ArrayBuffer>[];
  readonly info: GifInfo;
}

export type GifAnswer = DecodedGif | { readonly error: string };

self.onmessage = async ({ data }: MessageEvent<Uint8Array>) => {
  const answer = await decode(data).catch((error) => ({ error: messageOf(error) }));
  // The buffers are moved, not copied, so the worker can't use the frames after posting them.
  const transfer = 'frames' in answer ? answer.frames.map(({ buffer }) => buffer) : [];
  self.postMessage(answer satisfies GifAnswer, { transfer });
};

async function decode(bytes: Uint8Array): Promise<DecodedGif> {
  const pngs = new PngFrames();
  const info = await decodeGifFrames(bytes, (canvas) => pngs.add(canvas));
  return { frames: pngs.frames, info };
}
