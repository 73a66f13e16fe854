/*
 * Speaks the DevTools protocol over two pipes, as JSON texts that each end in a zero byte. send
 * numbers a command and keeps its promise in `waiting`; receive cuts incoming bytes into messages,
 * and dispatch settles the promise with the same id or, for a message without an id, emits an
 * event. When the input closes or the output fails, close rejects what still waits.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';

interface DevToolsMessage {
  readonly id?: number;
  readonly method?: string;
  readonly params?: Record<string, unknown>;
  readonly sessionId?: string;
  readonly result?: Record<string, unknown>;
  readonly error?: { readonly message: string };
}

interface Waiting {
  resolve(result: Record<string, unknown>): void;
  reject(error: Error): void;
}

/** A DevTools connection over two pipes. Emits `<method>` with the event's fields and session id. */
export class DevToolsPipe extends EventEmitter {
  private lastId = 0;
  private readonly waiting = new Map<number, Waiting>();
  /**
   * Pieces of a message whose zero byte is still to come. They stay bytes until it is whole, as a
   * chunk may end inside a UTF-8 character.
   */
  private readonly received: Buffer[] = [];

  constructor(
    private readonly output: Writable,
    input: Readable,
  ) {
    super();
    // Windows share this emitter, and Node would otherwise warn from the eleventh listener of one
    // event on.
    this.setMaxListeners(0);
    input.on('data', (chunk: Buffer) => this.receive(chunk));
    input.on('close', () => this.close());
    output.on('error', () => this.close());
  }

  send(method: string, params: object = {}, sessionId?: string): Promise<Record<string, unknown>> {
    if (!this.output.writable) return Promise.reject(new Error('The browser has ended.'));
    this.lastId += 1;
    const id = this.lastId;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject });
      this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  private receive(chunk: Buffer): void {
    let start = 0;
    // A chunk `AB\0C` completes `AB` and leaves `C` behind; a following `D\0` then completes `CD`.
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      this.received.push(chunk.subarray(start, end));
      const text = Buffer.concat(this.received).toString('utf8');
      this.received.length = 0;
      start = end + 1;
      this.dispatch(JSON.parse(text) as DevToolsMessage);
    }
    if (start < chunk.length) this.received.push(chunk.subarray(start));
  }

  private dispatch(message: DevToolsMessage): void {
    if (message.id === undefined) {
      if (message.method) this.emit(message.method, message.params ?? {}, message.sessionId);
      return;
    }
    const waiting = this.waiting.get(message.id);
    this.waiting.delete(message.id);
    if (message.error) waiting?.reject(new Error(message.error.message));
    else waiting?.resolve(message.result ?? {});
  }

  private close(): void {
    for (const { reject } of this.waiting.values()) reject(new Error('The browser has ended.'));
    this.waiting.clear();
  }
}
