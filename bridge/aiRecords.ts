import type { JsonObject } from '../base/json';

/** A picture on its way to or from the model. */
export interface AiImage {
  readonly mimeType: string;
  /** Standard Base64. */
  readonly dataBase64: string;
}

/** One parameter, in the words of JSON Schema. Ranges and defaults stand in the description. */
export interface AiToolParameter {
  readonly type: 'string' | 'number' | 'boolean' | 'array';
  readonly description?: string;
  readonly enum?: readonly string[];
  readonly items?: { readonly type: 'number' };
}

/** What the model is told about a tool. */
export interface AiToolSpec {
  readonly name: string;
  readonly description: string;
  readonly parameters: {
    readonly type: 'object';
    readonly properties: Readonly<Record<string, AiToolParameter>>;
    readonly required?: readonly string[];
  };
}

export interface AiToolCall {
  /** Pairs the result with the call. */
  readonly id: string;
  readonly name: string;
  readonly args?: JsonObject;
}

/** A tool's answer: a failure exactly when it has an `error`. */
export interface AiToolResult extends JsonObject {
  readonly ok?: true;
  /** A full sentence for the model, which often names the tool to call instead. */
  readonly error?: string;
  /** "line 3: …", a text for each fault in what the model wrote. */
  readonly diagnostics?: readonly string[];
  readonly warnings?: readonly string[];
  readonly note?: string;
  /** The call changed nothing. */
  readonly noop?: true;
  /** A picture for the model to look at, which travels apart from the text. */
  readonly __image?: AiImage;
  /** What the model must not claim yet. */
  readonly verify?: string;
}

/** One entry of the conversation that a model is given. */
export interface AiChatMessage {
  readonly role: 'user' | 'assistant' | 'tool';
  /** For a tool entry the result as JSON text. */
  readonly text?: string;
  readonly images?: readonly AiImage[];
  readonly toolName?: string;
  readonly toolCallId?: string;
  /** The model's reply as it came, which some backends want back unchanged. */
  readonly raw?: readonly JsonObject[];
}

export interface AiChatRequest {
  readonly system: string;
  /** Oldest first; the author's new prompt last. */
  readonly messages?: readonly AiChatMessage[];
  readonly tools?: readonly AiToolSpec[];
}

/** What the host says of a run. The last one is "error" or "done". */
export type AiChatEvent =
  | { readonly type: 'text'; readonly text: string }
  | { readonly type: 'tool_call'; readonly call: AiToolCall }
  /** The message is meant for the author. */
  | { readonly type: 'error'; readonly message: string }
  | { readonly type: 'done' };

export interface AiChatStatus {
  /** "claude", "cloudflare", "gemini", or whatever else the settings name. */
  readonly provider: string;
  /** The model or models in use, for display. */
  readonly model: string;
  /** Whether there is what the provider needs: a session, or a key of the author's own. */
  readonly hasKey: boolean;
  readonly encryptionAvailable: boolean;
}

/** A local agent's tool call on its way to the page. */
export interface AgentToolCall {
  readonly id: number;
  /** Of a tool, or "__list_tools__" for the catalogue. */
  readonly name: string;
  readonly args: JsonObject;
}

export type AgentToolAnswer = AiToolResult | readonly AiToolSpec[];
