/*
 * Collects the blocks of a streamed reply by their position and tells at once what the listener
 * should hear: pieces of text as they come, and a tool call when its block has closed. take() must
 * get the events in their order, since a delta for a block that has not started is dropped. After
 * the last one, finish() judges from the stop reason and the closed blocks whether the reply is
 * whole. Only then is its content given out for the history.
 */
import {
  asObject,
  finiteOr,
  type JsonObject,
  nonEmptyStringOr,
  stringOr,
} from '../../../base/json';
import { parseJson } from '../../../base/parseJson';
import { type AiProviderEvent, failed } from '../provider';

type Block = Record<string, unknown>;

/** The delta types, each with the member of its block that it extends and where its text stands. */
const textDeltas: Readonly<Record<string, string>> = {
  text_delta: 'text',
  thinking_delta: 'thinking',
  signature_delta: 'signature',
};

/** Puts a reply together from the events of its stream. */
export class ReplyBlocks {
  private readonly blocks = new Map<number, Block>();
  /**
   * The pieces of JSON for each tool call. A piece alone can't be parsed, so they wait here until
   * the block closes.
   */
  private readonly inputs = new Map<number, string[]>();
  private readonly closed = new Set<number>();
  private stopReason: string | undefined;

  /** What the event means for the run, if anything. */
  take(event: unknown): AiProviderEvent | undefined {
    const { type, index, content_block, delta, error } = asObject(event);
    // An event without a usable index counts for the first block.
    const position = finiteOr(index, 0);
    switch (type) {
      case 'content_block_start':
        this.start(position, asObject(content_block));
        return undefined;
      case 'content_block_delta':
        return this.extend(position, asObject(delta));
      case 'content_block_stop':
        return this.close(position);
      case 'message_delta':
        // A later event without a reason keeps the one already known.
        this.stopReason = nonEmptyStringOr(asObject(delta).stop_reason, this.stopReason);
        return undefined;
      case 'error':
        return failed(nonEmptyStringOr(asObject(error).message, 'model error'));
      default:
        return undefined;
    }
  }

  *finish(): Generator<AiProviderEvent> {
    const calls = [...this.blocks].filter(([, { type }]) => type === 'tool_use');
    // A whole reply has a stop reason, and its tool calls have all been closed. Thoughts and texts
    // left open do not count as a cut.
    const isCutOff = !this.stopReason || calls.some(([position]) => !this.closed.has(position));
    // The order matters: a refusal or the length limit can also leave a call open, and the more
    // exact message should win over "cut off".
    if (this.stopReason === 'refusal') {
      yield failed('Claude declined this request for safety reasons.');
    } else if (this.stopReason === 'max_tokens' && calls.length > 0) {
      yield failed('Response hit the length limit mid tool-call — try a smaller step.');
    } else if (isCutOff) {
      const where = calls.length > 0 ? ' mid tool-call' : '';
      yield failed(`the model response was cut off${where}. Type "continue" to resume.`);
    } else {
      yield { type: 'assistant_content', content: this.content() };
      yield { type: 'done' };
    }
  }

  private start(position: number, block: JsonObject): void {
    const { type } = block;
    const texts = type === 'text' ? ['text'] : type === 'thinking' ? ['thinking', 'signature'] : [];
    // The text members are set to strings from the start, so that deltas can be appended and
    // content() can tell an empty text by comparing it with ''.
    const defaults = texts.map((member) => [member, stringOr(block[member])]);
    this.blocks.set(position, { ...block, ...Object.fromEntries(defaults) });
    if (type === 'tool_use') this.inputs.set(position, []);
  }

  private extend(position: number, delta: JsonObject): AiProviderEvent | undefined {
    const block = this.blocks.get(position);
    if (!block) return undefined;
    const type = stringOr(delta.type);
    if (type === 'input_json_delta') {
      this.inputs.get(position)?.push(stringOr(delta.partial_json));
      return undefined;
    }
    // The type comes from the stream. Without the check, one such as "constructor" would find an
    // inherited member of the table.
    const member = Object.hasOwn(textDeltas, type) ? textDeltas[type] : undefined;
    if (!member) return undefined;
    const text = stringOr(delta[member]);
    block[member] = stringOr(block[member]) + text;
    // Thoughts and signatures are gathered silently; only visible text is an event.
    return member === 'text' && text ? { type: 'text', text } : undefined;
  }

  private close(position: number): AiProviderEvent | undefined {
    this.closed.add(position);
    const block = this.blocks.get(position);
    if (block?.type !== 'tool_use') return undefined;
    // The pieces '{"side":' and '"left"}' give { side: 'left' }. A call without any pieces gets
    // {}, and so does one whose text is no JSON.
    const args = asObject(parseJson(this.inputs.get(position)?.join('') || '{}'));
    // The block began without its final input. It is stored here so that the history shows the
    // call with the same arguments that the tool got.
    block.input = args;
    return {
      type: 'tool_call',
      call: { id: stringOr(block.id), name: stringOr(block.name), args },
    };
  }

  /**
   * The reply for the history, without what the backend would refuse there: thoughts without their
   * signature, and empty texts.
   */
  private content(): JsonObject[] {
    // Blocks go out by position, whatever order they started in. A text stays if it has any
    // content, even when it was not closed; other blocks must have been closed.
    return [...this.blocks]
      .sort(([one], [other]) => one - other)
      .filter(([position, { type, text }]) =>
        type === 'text' ? text !== '' : this.closed.has(position),
      )
      .map(([, block]) => block);
  }
}
