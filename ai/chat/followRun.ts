import { messageOf } from '../../base/messageOf';
import type { AiChatEvent, AiChatRequest, AiToolCall, AiToolResult } from '../../bridge/aiRecords';
import type { AiApi } from '../../bridge/channels';
import { currentOpening } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { executeTool } from '../tools/executeTool';
import { isOpenedByTool } from '../tools/openFilter';

export interface RunListener {
  onText(piece: string): void;
  /** A tool has run; the model learns the result next. */
  onStep(call: AiToolCall, result: AiToolResult): void;
  /** The run has opened another filter, and goes on there. */
  onMove?(): void;
  /** Called once, unless the run is cancelled; with a message when it failed. */
  onEnd(failure?: string): void;
}

const otherOpened = 'Another filter was opened, so the work on this one has ended.';
const filterClosed = 'The filter was closed, so the work on it has ended.';

/**
 * Starts a run of the model and runs its tool calls, until the author closes the filter or opens
 * another: what was asked for in one must not change the next. The returned function cancels it.
 */
export function followRun(api: AiApi, request: AiChatRequest, listener: RunListener): () => void {
  let isOver = false;
  let runId: string | undefined;
  let unsubscribe = () => {};
  /** The filter to work on: the one that was open, or that the run itself has opened since. */
  let opening = currentOpening();
  let isToolAtWork = false;

  const stop = () => {
    isOver = true;
    unsubscribe();
    for (const endWatch of watches) endWatch();
  };
  const end = (failure?: string) => {
    if (isOver) return;
    stop();
    listener.onEnd(failure);
  };
  const breakOff = (reason: string) => {
    if (runId) void cancelRun(runId);
    end(reason);
  };
  const endWhenAstray = () => {
    if (isOver || isToolAtWork || currentOpening() === opening) return;
    breakOff(currentOpening() ? otherOpened : filterClosed);
  };
  const watches = [
    useProjectStore.subscribe(endWhenAstray),
    // No tool leads there.
    AppSurfaceStore.subscribe(({ surface }, before) => {
      if (surface === 'home' && before.surface === 'editor') breakOff(filterClosed);
    }),
  ];
  const answer = async (id: string, call: AiToolCall) => {
    isToolAtWork = true;
    const result = await executeTool(call);
    isToolAtWork = false;
    listener.onStep(call, result);
    // A tool can outlast its run: what is open by then may have been opened by the next one.
    if (!isOver && isOpenedByTool() && currentOpening() !== opening) {
      opening = currentOpening();
      listener.onMove?.();
    }
    api.toolResult(id, call.id, JSON.stringify(result));
    endWhenAstray();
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
    stop();
    if (runId) void cancelRun(runId);
  };
}
