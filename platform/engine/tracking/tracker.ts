import type {
  TrackedPicture,
  TrackerFindings,
  TrackerName,
  TrackerReply,
} from './trackingMessages';

interface Look<Finding> {
  readonly finding: Finding | null;
  readonly ms: number;
}

/** A tracker in a worker of its own. It looks at one picture after the other. */
export class TrackerWorker<Name extends TrackerName> {
  private readonly worker: Worker;
  private readonly waiting: ((look: Look<TrackerFindings[Name]>) => void)[] = [];
  /** What it was asked for last. */
  lastLook: Promise<Look<TrackerFindings[Name]>> | null = null;
  /** Why it finds nothing any more. */
  failure: string | null = null;

  constructor(address: string, name: Name) {
    this.worker = new Worker(address, { name });
    this.worker.onmessage = ({ data }: MessageEvent<TrackerReply<Name>>) => {
      if (data.kind === 'found') this.waiting.shift()?.(data);
      if (data.kind === 'failed') this.fail(data.reason);
    };
    this.worker.onerror = (event) => this.fail(event.message);
  }

  /** Takes the picture's pixels along. */
  look(picture: TrackedPicture): Promise<Look<TrackerFindings[Name]>> {
    if (this.failure !== null) return Promise.resolve(nothingFound);
    this.lastLook = new Promise((resolve) => {
      this.waiting.push(resolve);
      this.worker.postMessage(picture, [picture.pixels.buffer]);
    });
    return this.lastLook;
  }

  close(): void {
    this.worker.terminate();
    this.fail('closed');
  }

  private fail(reason: string): void {
    this.failure = reason;
    for (const resolve of this.waiting.splice(0)) resolve(nothingFound);
  }
}

const nothingFound = { finding: null, ms: 0 };
