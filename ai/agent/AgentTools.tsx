import { useEffect } from 'react';
import { hostBridge } from '../../bridge/hostBridge';

/** Draws nothing; a local agent's tool calls are answered while it is mounted. */
export function AgentTools() {
  useEffect(() => {
    const host = hostBridge();
    if (!host?.onMcpTool || !host.mcpToolResult) return;
    return host.onMcpTool(async (call) => {
      // The tools are large, and most authors never let an agent in.
      const { answerAgentCall } = await import('./answerAgentCall');
      host.mcpToolResult(call.id, await answerAgentCall(call));
    });
  }, []);
  return null;
}
