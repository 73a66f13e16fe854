import type { BeautyOp } from '../../bridge/engine/kelvraNative';
import type { EngineOutput, EnginePicture, EngineReply, EngineRequest } from './engineMessages';

/** While one picture is drawn, the face is already looked for in the next. */
const mostUnderWay = 2;
/** For one package: a driver that fails at every picture is not worth waiting for. */
const mostRestarts = 3;

const checkMs = 10_000;
/** Checks in a row without an answer: a script can keep the worker busy for years. */
const mostSilentChecks = 12;

export type StartWorker = () => Worker;
export type PictureToSend = Omit<EnginePicture, 'kind' | 'order'>;
export type Opening = Extract<EngineReply, { kind: 'opened' | 'refused' }>;

type LiveChange = Extract<EngineRequest, { kind: 'beauty' | 'reshape' }>;

/** Talks to the worker that draws, and starts another one when its graphics are lost. */
export class DrawingLink {
  picturesUnderWay = 0;
  /** Why nothing is drawn until the next package. */
  failure = '';
  private worker: Worker | null = null;
  private opened: Blob | null = null;
  /** What changed in the opened package since; a new worker has to hear it again. */
  private readonly changes = new Map<string, LiveChange>();
  /** Counts the packages: what is still drawn with an older one is not shown. */
  private order = 0;
  private restartsLeft = mostRestarts;
  /** Counted, for a single long timer would also run out while the computer sleeps. */
  private silentChecks = 0;
  private watch: ReturnType<typeof setInterval> | undefined;
  private finishOpening: ((opening: Opening) => void) | null = null;
  /** Buffers that came back, for the next pictures. */
  private readonly spare: ArrayBuffer[] = [];

  constructor(
    private readonly startWorker: StartWorker,
    /** Called without an output when a picture will not be drawn. */
    private readonly onDrawn: (output: EngineOutput | null) => void,
  ) {}

  get isReady(): boolean {
    return this.picturesUnderWay < mostUnderWay;
  }

  start(): void {
    this.failure = '';
    this.worker?.terminate();
    this.worker = this.startWorker();
    clearInterval(this.watch);
    this.watch = setInterval(() => this.check(), checkMs);
    this.silentChecks = 0;
    this.worker.onmessage = ({ data }: MessageEvent<EngineReply>) => this.receive(data);
    this.worker.onerror = ({ message }) => this.restart(message || 'the drawing worker stopped');
  }

  stop(): void {
    this.opened = null;
    this.changes.clear();
    this.spare.length = 0;
    this.giveUp('the engine was stopped');
  }

  open(file: Blob): Promise<Opening> {
    if (this.failure) this.start();
    this.order += 1;
    this.opened = file;
    this.changes.clear();
    this.restartsLeft = mostRestarts;
    return new Promise((resolve) => {
      this.finishOpening = resolve;
      this.post({ kind: 'open', file });
    });
  }

  post(request: EngineRequest, transfer: Transferable[] = []): void {
    if (request.kind === 'beauty' || request.kind === 'reshape') this.keep(request);
    this.worker?.postMessage(request, transfer);
  }

  /** A slider sends the same settings on every move: only their newest values count. */
  private keep(change: LiveChange): void {
    const settings = change.kind === 'beauty' ? change.ops.map(nameOf).join() : change.kind;
    this.changes.delete(settings);
    this.changes.set(settings, change);
  }

  /** Takes the picture's pixels along. */
  send(picture: PictureToSend): void {
    this.post({ kind: 'picture', order: this.order, ...picture }, [picture.pixels.buffer]);
    this.picturesUnderWay += 1;
  }

  takeBuffer(size: number): Uint8Array<ArrayBuffer> {
    const buffer = this.spare.pop();
    return new Uint8Array(buffer?.byteLength === size ? buffer : new ArrayBuffer(size));
  }

  giveBack({ buffer }: Uint8Array<ArrayBuffer>): void {
    if (this.spare.length < mostUnderWay) this.spare.push(buffer);
  }

  private check(): void {
    const isAsked = this.finishOpening !== null || this.picturesUnderWay > 0;
    this.silentChecks = isAsked ? this.silentChecks + 1 : 0;
    if (this.silentChecks > mostSilentChecks) {
      this.giveUp('the filter keeps the preview busy without an end');
    }
  }

  private receive(reply: EngineReply): void {
    this.silentChecks = 0;
    if (reply.kind === 'lost') {
      this.restart('the graphics of this computer were lost again and again');
    } else if (reply.kind === 'failed') {
      this.failure = reply.reason;
      this.picturesUnderWay -= 1;
      this.onDrawn(null);
    } else if (reply.kind === 'drawn') {
      this.picturesUnderWay -= 1;
      if (reply.order !== this.order) this.giveBack(reply.pixels);
      this.onDrawn(reply.order === this.order ? reply : null);
    } else if (reply.kind !== 'read') {
      this.finishOpening?.(reply);
      this.finishOpening = null;
    }
  }

  private restart(reason: string): void {
    if (this.restartsLeft === 0) {
      this.giveUp(reason);
      return;
    }
    this.restartsLeft -= 1;
    this.start();
    if (this.opened) this.post({ kind: 'open', file: this.opened });
    for (const change of this.changes.values()) this.worker?.postMessage(change);
    this.forgetPictures();
  }

  private giveUp(reason: string): void {
    clearInterval(this.watch);
    this.worker?.terminate();
    this.worker = null;
    this.failure = reason;
    this.finishOpening?.({ kind: 'refused', reason });
    this.finishOpening = null;
    this.forgetPictures();
  }

  /** They went with the worker. */
  private forgetPictures(): void {
    this.picturesUnderWay = 0;
    this.onDrawn(null);
  }
}

/** What the operation sets, whatever the value. */
function nameOf(op: BeautyOp): string {
  if (op.t === 'reshape') return `${op.t} ${op.id}`;
  return op.t === 'makeup' ? `${op.t} ${op.layer}` : op.t;
}
