import type { JsonObject } from '../../base/json';
import type { AiChatMessage, AiToolCall, AiToolSpec } from '../../bridge/aiRecords';

export interface AiProviderRequest {
  readonly system: string;
  readonly messages: readonly AiChatMessage[];
  readonly tools: readonly AiToolSpec[];
  readonly signal: AbortSignal;
}

export type AiProviderEvent =
  | { readonly type: 'text'; readonly text: string }
  | { readonly type: 'tool_call'; readonly call: AiToolCall }
  /** The whole reply, for backends that want it back as it was. */
  | { readonly type: 'assistant_content'; readonly content: readonly JsonObject[] }
  | { readonly type: 'error'; readonly message: string }
  | { readonly type: 'done' };

/** One model turn a call. Whatever goes wrong on the way comes as an "error" event. */
export interface AiProvider {
  readonly id: 'claude' | 'cloudflare' | 'gemini';
  chat(request: AiProviderRequest): AsyncIterable<AiProviderEvent>;
}

export const failed = (message: string): AiProviderEvent => ({ type: 'error', message });
