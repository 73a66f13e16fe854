/*
 * Runs the loop between a model and the tools in the page. Each turn streams the model's text to
 * the page and collects the calls it asks for; these are run one after another, and their results
 * join the history that the next turn sends. The loop ends on a turn without calls, a failure or a
 * cancel. When the turns are used up, one more request without tools has the model sum up.
 */
import type { AiChatEvent, AiChatMessage, AiChatRequest, AiToolCall } from '../../bridge/aiRecords';
import { failureMessage } from '../failureMessage';
import type { AiProvider } from './provider';
import { type PendingTools, splitToolImage } from './toolResults';

/** Model turns of one run that may call tools. */
const aiStepLimit = 20;

const wrapUp = `You've hit the ${aiStepLimit}-step tool limit for this turn. Do NOT call any more tools. In 2-3 sentences tell the user what you changed so far and exactly what still needs doing, then tell them they can type "continue" to pick up where you left off.`;

export interface AiRun {
  readonly provider: AiProvider;
  readonly abort: AbortController;
  readonly pendingTools: PendingTools;
  /** Tells the page, unless the run was cancelled. */
  send(event: AiChatEvent): void;
}

/** Lets the model talk and call tools until it is done, fails or has used up its steps. */
export async function runAiChat(run: AiRun, request: AiChatRequest): Promise<void> {
  const { signal } = run.abort;
  // A copy, because the run appends to it and the request's own list must stay as it came.
  const history = [...(request.messages ?? [])];
  try {
    for (let step = 0; step < aiStepLimit; step += 1) {
      const calls = await takeTurn(run, request, history);
      // Undefined means a failed turn whose error the page already has, so no "done" follows; an
      // empty list means that the model has finished.
      if (!calls || signal.aborted) return;
      if (calls.length === 0) {
        run.send({ type: 'done' });
        return;
      }
      for (const call of calls) {
        const result = await run.pendingTools.ask(call, () =>
          run.send({ type: 'tool_call', call }),
        );
        if (signal.aborted) return;
        history.push(...toolEntries(run.provider, call, result));
      }
    }
    // Reached only when all 20 turns, steps 0 to 19, asked for tools. The results of the last one
    // are already in the history.
    history.push({ role: 'user', text: wrapUp });
    await sumUp(run, request, history);
    run.send({ type: 'done' });
  } catch (error) {
    const message = `the assistant stopped unexpectedly: ${failureMessage(error)}. Type "continue" to resume.`;
    run.send({ type: 'error', message });
  }
}

/** One answer of the model, with the calls that it asks for; nothing when it failed. */
async function takeTurn(
  { provider, abort, send }: AiRun,
  { system, tools = [] }: AiChatRequest,
  history: AiChatMessage[],
): Promise<AiToolCall[] | undefined> {
  const calls: AiToolCall[] = [];
  let reply: AiChatMessage | undefined;
  const request = { system, tools, messages: history, signal: abort.signal };
  for await (const event of provider.chat(request)) {
    if (event.type === 'text') {
      send(event);
      if (provider.id !== 'claude') appendAssistantText(history, event.text);
    } else if (event.type === 'assistant_content') {
      reply = { role: 'assistant', raw: event.content };
    } else if (event.type === 'tool_call') {
      calls.push(event.call);
    } else if (event.type === 'error') {
      send(event);
      return undefined;
    }
  }
  // Without calls the run ends, so the raw reply is kept only when another turn needs it ahead of
  // the tool results.
  if (reply && calls.length > 0) history.push(reply);
  return calls;
}

function appendAssistantText(history: AiChatMessage[], piece: string): void {
  const last = history.at(-1);
  // Joins streamed pieces: "Hel" and "lo" become one entry "Hello". The entry is replaced, not
  // changed, because the copied list still shares its entries with the request.
  if (last?.role === 'assistant' && last.text && !last.toolCallId) {
    history[history.length - 1] = { ...last, text: last.text + piece };
  } else {
    history.push({ role: 'assistant', text: piece });
  }
}

function toolEntries(
  { id: provider }: AiProvider,
  { id: toolCallId, name: toolName, args }: AiToolCall,
  result: string,
): AiChatMessage[] {
  const { text, image } = splitToolImage(result);
  const answer = { role: 'tool', toolCallId, toolName, text } as const;
  const images = image && [image];
  // Claude takes the picture inside the tool's answer. For other providers the call is written out
  // as assistant text and the picture follows in a user entry, the one role from which the
  // worker's request collects images.
  if (provider === 'claude') return [{ ...answer, ...(images && { images }) }];
  const toolCall = JSON.stringify({ toolCall: { name: toolName, args } });
  const note = 'Here is the current preview frame from observe_frame. Look at it.';
  return [
    { role: 'assistant', text: toolCall },
    answer,
    ...(images ? [{ role: 'user', text: note, images } as const] : []),
  ];
}

/** Has the model say how far it came. A failure here takes nothing from what is done. */
async function sumUp(
  { provider, abort, send }: AiRun,
  { system }: AiChatRequest,
  messages: readonly AiChatMessage[],
): Promise<void> {
  try {
    // The empty tool list offers nothing to call, and calls that still come are ignored.
    const request = { system, messages, tools: [], signal: abort.signal };
    for await (const event of provider.chat(request)) {
      if (event.type === 'text' || event.type === 'error') send(event);
      if (event.type === 'error') return;
    }
  } catch {}
}
