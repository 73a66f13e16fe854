import { messageOf } from '../../../base/messageOf';
import { pretendToBePage } from './pageInWorker';
import { startTracker } from './solutions';
import type { TrackedPicture, TrackerName, TrackerReply } from './trackingMessages';

/** Its own name tells the worker what to track. */
const reply = (message: TrackerReply) => postMessage(message);

pretendToBePage();

const tracker = startTracker(self.name as TrackerName);
const canvas = new OffscreenCanvas(1, 1);
const context = canvas.getContext('2d', { willReadFrequently: true })!;

tracker.then(
  () => reply({ kind: 'ready' }),
  (error) => reply({ kind: 'failed', reason: messageOf(error) }),
);

globalThis.onmessage = async ({ data }: MessageEvent<TrackedPicture>) => {
  try {
    const { look } = await tracker;
    const start = performance.now();
    if (canvas.width !== data.width || canvas.height !== data.height) {
      Object.assign(canvas, { width: data.width, height: data.height });
    }
    context.putImageData(new ImageData(data.pixels, data.width, data.height), 0, 0);
    const finding = await look(canvas);
    reply({ kind: 'found', finding, ms: performance.now() - start });
  } catch (error) {
    reply({ kind: 'failed', reason: messageOf(error) });
  }
};
