/*
 * Sends a single prompt with the system prompt and all tools to the model, gathers text and tool
 * calls as they stream in, and resolves when the run ends. The promise does not reject for a
 * failed run; the caller has to look at error.
 */
import type { JsonObject } from '../../base/json';
import { aiSystemPrompt } from '../chat/aiSystemPrompt';
import { followRun } from '../chat/followRun';
import { aiToolCatalogue } from '../tools/catalogue';

type AgentRunResult =
  | {
      readonly text: string;
      readonly toolCalls: readonly { readonly name: string; readonly args: JsonObject }[];
      readonly ok: boolean;
      readonly error?: string;
    }
  | { readonly error: string };

/** Has the model work on one prompt, apart from any conversation. */
export function runAgent(prompt: string): Promise<AgentRunResult> {
  const api = window.kelvraAi;
  if (!api) return Promise.resolve({ error: 'The page has no AI bridge (kelvraAi).' });
  const request = {
    system: aiSystemPrompt(),
    messages: [{ role: 'user', text: prompt }],
    tools: aiToolCatalogue(),
  } as const;
  let text = '';
  const toolCalls: { name: string; args: JsonObject }[] = [];
  return new Promise((resolve) => {
    followRun(api, request, {
      onText: (piece) => {
        text += piece;
      },
      // A step without arguments is recorded with an empty object.
      onStep: ({ name, args = {} }) => toolCalls.push({ name, args }),
      // A failed run still hands over the text and calls gathered up to then.
      onEnd: (error) =>
        resolve({
          text: text.trim(),
          toolCalls,
          ok: error === undefined,
          ...(error !== undefined && { error }),
        }),
    });
  });
}
