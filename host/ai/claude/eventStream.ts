import { parseJson } from '../../../base/parseJson';

/** Cuts a stream of server-sent events, which come in pieces of any size, into their JSON records. */
export class EventStream {
  private readonly decoder = new TextDecoder();
  /** Pieces of a line that has not ended. */
  private readonly line: string[] = [];
  private data: string[] = [];

  /** The events that this piece completes. */
  *read(chunk: Uint8Array): Generator<unknown> {
    const [first = '', ...others] = this.decoder.decode(chunk, { stream: true }).split('\n');
    this.line.push(first);
    for (const next of others) {
      const line = this.line.splice(0).join('').replace(/\r$/, '');
      this.line.push(next);
      if (line.startsWith('data:')) this.data.push(line.slice('data:'.length).replace(/^ /, ''));
      else if (line === '') yield* this.endEvent();
    }
  }

  private *endEvent(): Generator<unknown> {
    const event = parseJson(this.data.join('\n'));
    this.data = [];
    if (event !== undefined) yield event;
  }
}
