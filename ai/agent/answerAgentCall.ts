/*
 * Answers one tool call of a local agent, either with the tool catalogue or by running the tool. A
 * thrown error becomes an answer with its message, so the agent is not left waiting.
 */
import { messageOf } from '../../base/messageOf';
import type { AgentToolAnswer, AgentToolCall } from '../../bridge/aiRecords';
import { aiToolCatalogue } from '../tools/catalogue';
import { executeTool } from '../tools/executeTool';
import { runAgent } from './runAgent';

declare global {
  interface Window {
    /** For the expressions that an agent has the page evaluate. */
    __kelvraAiTest?: { readonly runAgent: typeof runAgent };
  }
}

export async function answerAgentCall({ id, name, args }: AgentToolCall): Promise<AgentToolAnswer> {
  // Set on the first call and left alone afterwards.
  window.__kelvraAiTest ??= { runAgent };
  try {
    return name === '__list_tools__'
      ? aiToolCatalogue()
      : await executeTool({ id: String(id), name, args: args ?? {} });
  } catch (error) {
    return { error: messageOf(error) };
  }
}
