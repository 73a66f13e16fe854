/*
 * Turns one chat request into a stream of events. The request is posted through askClaude, which
 * does all the retrying before a body arrives. The body's bytes then go through an EventStream,
 * which cuts them into records, and a ReplyBlocks, which gives them their meaning. Both keep
 * state, so each reply gets new ones. A cancel ends the events without a last word, while other
 * failures on the way become an "error" event.
 */
import type { AiToolSpec } from '../../../bridge/aiRecords';
import { bearerHeaders } from '../../account/consoleClient';
import { networkFailure } from '../../networkFailure';
import { type AiProvider, type AiProviderEvent, type AiProviderRequest, failed } from '../provider';
import { type AiSettings, aiSettings } from '../settings';
import { askClaude } from './askClaude';
import { EventStream } from './eventStream';
import { ReplyBlocks } from './replyBlocks';
import { toClaudeMessages } from './toClaudeMessages';

/**
 * A value of its own, which no result of a read can be mistaken for.
 */
const stalled = Symbol('stalled');

/** Streams a reply in the Messages format from the console service, on the signed-in author's account. */
export class ClaudeProvider implements AiProvider {
  readonly id = 'claude';

  constructor(
    private readonly token: string,
    private readonly model: string,
    private readonly settings: AiSettings['claude'] = aiSettings().claude,
    private readonly idleTimeoutMs = 45_000,
  ) {}

  async *chat(request: AiProviderRequest): AsyncGenerator<AiProviderEvent> {
    const { signal } = request;
    try {
      const answer = await askClaude(this.settings.url, this.post(request), signal);
      if ('failure' in answer) yield failed(answer.failure);
      else yield* this.readReply(answer.body, signal);
    } catch (error) {
      // After a cancel the generator just ends, whatever was thrown. Other errors that get this
      // far are passed to the caller.
      if (!signal.aborted) throw error;
    }
  }

  private post({ system, messages, tools }: AiProviderRequest): RequestInit {
    const { maxTokens, effort } = this.settings;
    const body = {
      model: this.model,
      max_tokens: maxTokens,
      stream: true,
      system: [{ type: 'text', text: system, cache_control: { type: 'ephemeral' } }],
      tools: tools.map(describeTool),
      tool_choice: { type: 'auto' },
      output_config: { effort },
      messages: toClaudeMessages(messages),
    };
    const headers = { ...bearerHeaders(this.token), Accept: 'text/event-stream' };
    return { method: 'POST', headers, body: JSON.stringify(body) };
  }

  private async *readReply(
    body: ReadableStream<Uint8Array>,
    signal: AbortSignal,
  ): AsyncGenerator<AiProviderEvent> {
    const reader = body.getReader();
    const events = new EventStream();
    const reply = new ReplyBlocks();
    try {
      for (;;) {
        const chunk = await this.readChunk(reader);
        if (chunk === stalled) {
          yield failed('the model response stalled (no data). Type "continue" to resume.');
          return;
        }
        if (chunk.done) break;
        for (const event of events.read(chunk.value)) {
          const meaning = reply.take(event);
          if (meaning) yield meaning;
          // An error is the last event of a turn. Reading on would let finish() add a second
          // ending.
          if (meaning?.type === 'error') return;
        }
      }
      yield* reply.finish();
    } catch (error) {
      // When the read failed because of a cancel, this throws to chat(), which swallows it, so no
      // "stream error" is shown.
      signal.throwIfAborted();
      yield failed(`stream error: ${networkFailure(error, 'the connection broke')}`);
    } finally {
      // This also runs when the consumer stops listening early or the reply has stalled, so the
      // connection does not go on delivering. Cancelling a broken stream rejects, and that has
      // nothing to add.
      reader.cancel().catch(() => undefined);
    }
  }

  /**
   * The limit holds for one piece, not for the whole reply: a long answer may take minutes as long
   * as no pause reaches the limit.
   */
  private async readChunk(reader: ReadableStreamDefaultReader<Uint8Array>) {
    let limit: NodeJS.Timeout | undefined;
    const silence = new Promise<typeof stalled>((resolve) => {
      limit = setTimeout(resolve, this.idleTimeoutMs, stalled);
    });
    try {
      return await Promise.race([reader.read(), silence]);
    } finally {
      // Without this, every piece would leave a timer running for the full limit.
      clearTimeout(limit);
    }
  }
}

/**
 * A tool without parameters still gets a schema, one of an object with no properties.
 */
const describeTool = ({ name, description, parameters }: AiToolSpec) => ({
  name,
  description,
  input_schema: parameters ?? { type: 'object', properties: {} },
});
