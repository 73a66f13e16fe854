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
