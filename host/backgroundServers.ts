/*
 * Keeps a slot for each of two background servers, which are handed in through the setters. The
 * start and stop functions work on what the slots hold, and log a server's failure instead of
 * passing it to their caller.
 */
import type { BrowserWindow } from 'electron';
import { failureMessage } from './failureMessage';

/** Serves devices on the local network; started from the page. */
export interface LivePreviewServer {
  stop(): Promise<void>;
}

/** Lets a local agent work in the editor. */
export interface McpControlBridge {
  start(getWindow: () => BrowserWindow | null): Promise<void>;
  stop(): Promise<void>;
}

let livePreviewServer: LivePreviewServer | null = null;
let mcpControlBridge: McpControlBridge | null = null;

export function setLivePreviewServer(server: LivePreviewServer): void {
  livePreviewServer = server;
}

export function setMcpControlBridge(bridge: McpControlBridge): void {
  mcpControlBridge = bridge;
}

export async function startMcpBridge(getWindow: () => BrowserWindow | null): Promise<void> {
  try {
    // Thrown into the catch below, so a bridge that was never set is logged like one that fails to
    // start.
    if (!mcpControlBridge) throw new Error('The MCP bridge is not available in this build.');
    await mcpControlBridge.start(getWindow);
  } catch (error) {
    console.error('[mcp-bridge] failed to start:', failureMessage(error));
  }
}

export async function stopMcpBridge(): Promise<void> {
  try {
    await mcpControlBridge?.stop();
  } catch (error) {
    console.error('[Main] Failed to stop MCP control bridge:', error);
  }
}

/**
 * The occasion is added straight after "stopped" and needs its own leading space: " on quit" gives
 * "stopped on quit".
 */
export async function stopLivePreview(occasion = ''): Promise<void> {
  if (!livePreviewServer) return;
  try {
    await livePreviewServer.stop();
    console.log(`[Main] Live preview server stopped${occasion}`);
  } catch (error) {
    console.error('[Main] Failed to stop live preview server:', error);
  }
}
