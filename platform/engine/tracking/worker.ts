/*
 * Runs one tracker in a worker: it loads the package named by the worker, then answers each
 * picture with a finding and the time it took, or with a failure. Pictures wait in a queue and are
 * painted on one shared canvas.
 */
import { messageOf } from '../../../base/messageOf';
import { serialQueue } from '../../../base/serialQueue';
import { pretendToBePage } from './pageInWorker';
import { startTracker } from './solutions';
import type { TrackedPicture, TrackerName, TrackerReply } from './trackingMessages';

/** Its own name tells the worker what to track. */
const reply = (message: TrackerReply) => postMessage(message);

// Has to come before the tracker starts, as its package looks for a window and a document.
pretendToBePage();

const tracker = startTracker(self.name as TrackerName);
const canvas = new OffscreenCanvas(1, 1);
const context = canvas.getContext('2d', { willReadFrequently: true })!;

tracker.then(
  () => reply({ kind: 'ready' }),
  (error) => reply({ kind: 'failed', reason: messageOf(error) }),
);

/** A tracker that gets two pictures at the same moment stops for good. */
const inTurn = serialQueue();

globalThis.onmessage = ({ data }: MessageEvent<TrackedPicture>) => inTurn(() => lookAt(data));

async function lookAt({ pixels, width, height }: TrackedPicture): Promise<void> {
  try {
    const { look } = await tracker;
    // Measured only once the tracker is there, so loading it doesn't count.
    const start = performance.now();
    // Setting a canvas's size clears it and resets its state, even to the same size.
    if (canvas.width !== width || canvas.height !== height) {
      Object.assign(canvas, { width, height });
    }
    context.putImageData(new ImageData(pixels, width, height), 0, 0);
    const finding = await look(canvas);
    reply({ kind: 'found', finding, ms: performance.now() - start });
  } catch (error) {
    reply({ kind: 'failed', reason: messageOf(error) });
  }
}
