/*
 * Asks for a whole reply in one request and turns it into events afterwards, so the text does not
 * come bit by bit. The history is first rewritten into Gemini's roles and parts. Network failures
 * and bad statuses go through failure(), which takes the key out of the message before anyone sees
 * it. There are no retries here.
 */
import { randomUUID } from 'node:crypto';
import { asList, asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import { parseJson } from '../../base/parseJson';
import type { AiChatMessage } from '../../bridge/aiRecords';
import { networkFailure } from '../networkFailure';
import { type AiProvider, type AiProviderEvent, type AiProviderRequest, failed } from './provider';
import { aiSettings } from './settings';

/**
 * An error body can be a long page; this many characters of it are shown.
 */
const shownFailureLength = 400;

/** Asks Google's Gemini API with the author's own key. */
export class GeminiProvider implements AiProvider {
  readonly id = 'gemini';

  constructor(
    private readonly key: string,
    private readonly settings = aiSettings().gemini,
  ) {}

  async *chat({ system, messages, tools, signal }: AiProviderRequest) {
    const { apiBase, model } = this.settings;
    const body = {
      systemInstruction: { parts: [{ text: system }] },
      contents: toGeminiContents(messages),
      ...(tools.length > 0 && { tools: [{ functionDeclarations: tools }] }),
    };
    let response: Response;
    let text: string;
    try {
      response = await fetch(
        `${apiBase}/models/${model}:generateContent?key=${encodeURIComponent(this.key)}`,
        {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(body),
          signal,
        },
      );
      // Reading the body belongs in the same try, since the connection can also break after the
      // headers.
      text = await response.text();
    } catch (error) {
      yield this.failure(`network error: ${networkFailure(error, 'no connection')}`);
      return;
    }
    if (response.ok) {
      yield* readReply(text);
      return;
    }
    // An empty body leaves the status text to explain the failure.
    const said = text.slice(0, shownFailureLength) || response.statusText;
    yield this.failure(`Gemini ${response.status}: ${said}`);
  }

  /** The key stands in the request's address, which a failure may quote. */
  private failure(message: string): AiProviderEvent {
    // The key can be quoted as it is or as it stands in the address: "a/key" or "a%2Fkey". Both
    // are replaced.
    const forms = [this.key, encodeURIComponent(this.key)];
    return failed(forms.reduce((text, form) => text.replaceAll(form, '…'), message));
  }
}

/**
 * Missing or misshapen members count as empty at every level, so a reply of {} gives nothing but
 * "done".
 */
function* readReply(text: string): Generator<AiProviderEvent> {
  const [candidate] = asList(asObject(parseJson(text)).candidates);
  const parts = asList(asObject(asObject(candidate).content).parts);
  for (const { text, functionCall } of parts.map(asObject)) {
    if (text && typeof text === 'string') yield { type: 'text', text };
    if (!isObject(functionCall)) continue;
    const { name, args } = functionCall;
    // The call gets an id made here, by which its result can be matched to it later.
    const call = { id: randomUUID(), name: stringOr(name), args: asObject(args) };
    yield { type: 'tool_call', call };
  }
  yield { type: 'done' };
}

export function toGeminiContents(history: readonly AiChatMessage[]): JsonObject[] {
  return history.map(({ role, text, images = [], toolName }) => {
    if (role === 'tool') {
      const response = parseToolResultObject(text);
      // A result is tied to its call by the tool's name; the id made for the call is not sent.
      const functionResponse = { name: toolName || 'tool', response };
      return { role: 'function', parts: [{ functionResponse }] };
    }
    const pictures = images.map(({ mimeType, dataBase64 }) => ({
      inlineData: { mimeType, data: dataBase64 },
    }));
    const parts = [...(text ? [{ text }] : []), ...pictures];
    // Tool entries have already returned above, so whatever is not the assistant's counts as the
    // user's.
    return { role: role === 'assistant' ? 'model' : 'user', parts };
  });
}

/** Gemini takes objects only. */
export function parseToolResultObject(text: string | undefined): JsonObject {
  if (!text) return {};
  const result = parseJson(text);
  // An object passes as it is, the text "5" becomes { result: 5 }, and text that is no JSON is
  // wrapped unparsed, as { result: text }.
  return isObject(result) ? result : { result: result === undefined ? text : result };
}
