/*
 * Rebuilds the chat history as messages for the backend. Tool results are gathered while they
 * follow one another, and go out as one user message as soon as another entry comes or the history
 * ends.
 */
import { isObject, type JsonObject } from '../../../base/json';
import { parseJson } from '../../../base/parseJson';
import type { AiChatMessage, AiImage } from '../../../bridge/aiRecords';

interface ClaudeMessage {
  readonly role: 'user' | 'assistant';
  readonly content: string | readonly JsonObject[];
}

/** The conversation as the Messages format wants it: results that follow each other in one message. */
export function toClaudeMessages(history: readonly AiChatMessage[]): ClaudeMessage[] {
  const messages: ClaudeMessage[] = [];
  let results: JsonObject[] = [];
  const flush = () => {
    if (results.length > 0) messages.push({ role: 'user', content: results });
    // A new array is needed, as the message just pushed keeps the old one.
    results = [];
  };
  for (const entry of history) {
    if (entry.role === 'tool') {
      results.push(toolResult(entry));
      continue;
    }
    flush();
    const { role, text = '', images = [], raw } = entry;
    if (role === 'user') {
      messages.push({ role, content: images.length > 0 ? contentOf(entry) : text });
    } else if (raw || text) {
      // The raw blocks are preferred because they hold the tool calls that the next results refer
      // to by id. An entry with neither blocks nor text is left out.
      messages.push({ role, content: raw ?? text });
    }
  }
  // The history often ends with tool results, which would be lost without this.
  flush();
  return messages;
}

function toolResult(entry: AiChatMessage): JsonObject {
  // A result such as {"error":"Blind"} is marked as an error, while its text is still sent
  // unchanged.
  const result = parseJson(entry.text ?? '');
  return {
    type: 'tool_result',
    tool_use_id: entry.toolCallId,
    content: contentOf(entry),
    ...(isObject(result) && Object.hasOwn(result, 'error') && { is_error: true }),
  };
}

function contentOf({ text, images = [] }: AiChatMessage): JsonObject[] {
  return [...(text ? [{ type: 'text', text }] : []), ...images.map(imageBlock)];
}

const imageBlock = ({ mimeType, dataBase64 }: AiImage): JsonObject => ({
  type: 'image',
  source: { type: 'base64', media_type: mimeType, data: dataBase64 },
});
