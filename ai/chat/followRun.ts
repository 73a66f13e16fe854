import { messageOf } from '../../base/messageOf';
import type { AiChatEvent, AiChatRequest, AiToolCall, AiToolResult } from '../../bridge/aiRecords';
import type { AiApi } from '../../bridge/channels';
import { executeTool } from '../tools/executeTool';

export interface RunListener {
  onText(piece: string): void;
  /** A tool has run; the model learns the result next. */
  onStep(call: AiToolCall, result: AiToolResult): void;
  /** Called once, unless the run is cancelled; with a message when it failed. */
  onEnd(failure?: string): void;
}

/** Starts a run of the model and runs its tool calls. The returned function cancels it. */
export function followRun(api: AiApi, request: AiChatRequest, listener: RunListener): () => void {
  let isOver = false;
  let runId: string | undefined;
  let unsubscribe = () => {};

  const end = (failure?: string) => {
    if (isOver) return;
    isOver = true;
    unsubscribe();
    listener.onEnd(failure);
  };
  const answer = async (id: string, call: AiToolCall) => {
    const result = await executeTool(call);
    listener.onStep(call, result);
    api.toolResult(id, call.id, JSON.stringify(result));
  };
  const take = (id: string, event: AiChatEvent) => {
    if (event.type === 'text') listener.onText(event.text);
    else if (event.type === 'tool_call') void answer(id, event.call);
    else end(event.type === 'error' ? event.message || 'error' : undefined);
  };
  const cancelRun = (id: string) => api.cancel(id).catch(() => undefined);

  api.chat(request).then(
    ({ runId: id }) => {
      if (isOver) {
        void cancelRun(id);
        return;
      }
      runId = id;
      // At once: the first event is right behind this reply.
      unsubscribe = api.onEvent(id, (event) => take(id, event));
    },
    (error: unknown) => end(messageOf(error)),
  );

  return () => {
    if (isOver) return;
    isOver = true;
    unsubscribe();
    if (runId) void cancelRun(runId);
  };
}
