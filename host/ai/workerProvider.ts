/*
 * Sends a chat request to the worker backend and turns its single JSON answer into the events that
 * the chat loop reads. A broken connection, an error status and an unreadable body are yielded as
 * failures, not thrown.
 */
import { randomUUID } from 'node:crypto';
import { asList, asObject, isObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { parseJson } from '../../base/parseJson';
import { bearerHeaders } from '../account/consoleClient';
import { networkFailure } from '../networkFailure';
import { type AiProvider, type AiProviderEvent, type AiProviderRequest, failed } from './provider';
import { aiSettings } from './settings';

/**
 * These texts win over the backend's own words. For another status those words are used, and
 * without them the bare number, as in "backend HTTP 500".
 */
const failureTexts: Readonly<Record<number, string>> = {
  401: 'not signed in (customer token rejected)',
  429: 'rate limited — slow down and try again',
  504: 'the model timed out',
};

/** Asks the maker's worker backend, which answers in one piece. */
export class WorkerProvider implements AiProvider {
  /**
   * The chat loop compares this id with 'claude'. As it differs, text and tool calls are recorded
   * as plain text entries, which bodyOf can send.
   */
  readonly id = 'cloudflare';

  constructor(
    private readonly token: string,
    private readonly url = aiSettings().worker.url,
  ) {}

  async *chat(request: AiProviderRequest): AsyncGenerator<AiProviderEvent> {
    let response: Response;
    let body: string;
    try {
      response = await fetch(this.url, {
        method: 'POST',
        headers: bearerHeaders(this.token),
        body: JSON.stringify(bodyOf(request)),
        signal: request.signal,
      });
      // Stays inside the try, since a connection can also break after the headers have arrived.
      body = await response.text();
    } catch (error) {
      yield failed(`network error: ${networkFailure(error, 'no connection')}`);
      return;
    }
    const reply = parseJson(body);
    const { status } = response;
    if (!response.ok) {
      const { error } = asObject(reply);
      // The error may be a plain string or an object with a message.
      const said = nonEmptyStringOr(error, stringOr(asObject(error).message));
      yield failed(failureTexts[status] ?? (said || `backend HTTP ${status}`));
    } else if (!isObject(reply)) {
      yield failed('backend returned an unreadable body');
    } else {
      yield* readReply(reply.text, reply.toolCalls);
    }
  }
}

function bodyOf({ system, messages, tools }: AiProviderRequest) {
  // Pictures travel beside the messages, in one list for the whole request.
  const images = messages.flatMap((entry) => (entry.role === 'user' ? (entry.images ?? []) : []));
  return {
    system,
    messages: messages.map(({ role, text, toolName, toolCallId }) => ({
      role,
      text,
      toolName,
      toolCallId,
    })),
    tools,
    ...(images.length > 0 && { images }),
  };
}

function* readReply(text: unknown, toolCalls: unknown): Generator<AiProviderEvent> {
  if (text && typeof text === 'string') yield { type: 'text', text };
  for (const { id, name, args } of asList(toolCalls).map(asObject)) {
    // Pending calls are kept by id, so a call that comes without one gets a random id to be
    // answered under.
    const call = {
      id: nonEmptyStringOr(id, randomUUID()),
      name: stringOr(name),
      args: asObject(args),
    };
    yield { type: 'tool_call', call };
  }
  yield { type: 'done' };
}
