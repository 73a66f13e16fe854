import { isObject, nonEmptyStringOr } from '../../base/json';
import { parseJson } from '../../base/parseJson';
import type { AiImage, AiToolCall } from '../../bridge/aiRecords';

const toolResultTimeoutMs = 60_000;

/** The tool calls of one run that the page has yet to answer. */
export class PendingTools {
  private readonly answers = new Map<string, (result: string) => void>();

  /** Has the page run a tool and waits for the result's text. */
  ask(call: AiToolCall, relay: () => void): Promise<string> {
    return new Promise((resolve) => {
      const seconds = toolResultTimeoutMs / 1000;
      const error = `tool "${call.name}" timed out (no result after ${seconds}s)`;
      const limit = setTimeout(
        () => this.settle(call.id, JSON.stringify({ error })),
        toolResultTimeoutMs,
      );
      this.answers.set(call.id, (result) => {
        clearTimeout(limit);
        resolve(result);
      });
      relay();
    });
  }

  /** Only the first answer to a call counts. */
  settle(callId: string, result: string): void {
    const answer = this.answers.get(callId);
    this.answers.delete(callId);
    answer?.(result);
  }

  cancel(): void {
    for (const callId of [...this.answers.keys()]) this.settle(callId, '{"cancelled":true}');
  }
}

/** Takes out the picture that a result may carry; a model gets it as a picture, not as text. */
export function splitToolImage(text: string): { readonly text: string; readonly image?: AiImage } {
  const result = parseJson(text);
  if (!isObject(result) || !isObject(result.__image)) return { text };
  const { __image: image, ...rest } = result;
  const dataBase64 = String(image.dataBase64 ?? '');
  if (!dataBase64) return { text };
  const mimeType = nonEmptyStringOr(image.mimeType, 'image/png');
  return { text: JSON.stringify(rest), image: { mimeType, dataBase64 } };
}
