/*
 * Connects the page's assistant requests to model runs. A chat request gets a run id back at once;
 * the run itself then starts and sends its events on a channel named after that id. The map of
 * running chats ties later messages to it: a tool result is handed to that run's pending calls,
 * and a cancel takes the run out and stops it. Status and key requests work on settings and
 * credentials without touching a run.
 */
import { randomUUID } from 'node:crypto';
import type { WebContents } from 'electron';
import type { AiChatEvent, AiChatRequest, AiChatStatus } from '../../bridge/aiRecords';
import { hasKeyStorage } from '../account/keyStorage';
import { failureMessage } from '../failureMessage';
import { handle, onMessage, sendTo } from '../ipc';
import { clearAiKey, saveAiKey } from './apiKeys';
import { createAiProvider, findCredential, findProviderKind } from './createAiProvider';
import { pickClaudeModel } from './pickClaudeModel';
import { type AiRun, runAiChat } from './runAiChat';
import { aiSettings } from './settings';
import { PendingTools } from './toolResults';

/**
 * Holds a run from just before its chat loop starts until it ends or is cancelled; a tool result
 * that comes later finds no run and is dropped.
 */
const aiRuns = new Map<string, AiRun>();

export function registerAiHandlers(): void {
  handle('ai:status', reportStatus);
  handle('ai:setKey', (_event, provider, key) => {
    saveAiKey(keyOwner(provider), String(key));
    return { ok: true };
  });
  handle('ai:clearKey', (_event, provider) => {
    clearAiKey(keyOwner(provider));
    return { ok: true };
  });
  handle('ai:chat', (event, request) => {
    const runId = randomUUID();
    // The page listens to the run once it has this reply.
    setImmediate(() => {
      startRun(event.sender, runId, request).catch((error: unknown) => {
        // Unheard, it would end the program: a local agent's prompt may be of any shape.
        const message = failureMessage(error);
        sendTo(event.sender, `ai:event:${runId}`, { type: 'error', message });
      });
    });
    return { runId };
  });
  handle('ai:cancel', (_event, runId) => {
    cancelRun(runId);
    return { ok: true };
  });
  onMessage('ai:toolResult', (_event, runId, callId, result) => {
    // Results travel on as text. JSON.stringify gives undefined for undefined, which becomes an
    // empty string here.
    const text = typeof result === 'string' ? result : (JSON.stringify(result) ?? '');
    aiRuns.get(runId)?.pendingTools.settle(callId, text);
  });
}

const keyOwner = (provider: unknown) => String(provider || 'gemini').toLowerCase();

function reportStatus(): AiChatStatus {
  const settings = aiSettings();
  const { provider } = settings;
  return {
    provider,
    model: findProviderKind(provider)?.label(settings) ?? settings.gemini.model,
    hasKey: findCredential(provider) !== undefined,
    encryptionAvailable: hasKeyStorage(),
  };
}

async function startRun(page: WebContents, runId: string, request: AiChatRequest): Promise<void> {
  const send = (event: AiChatEvent) => sendTo(page, `ai:event:${runId}`, event);
  const provider = createAiProvider(pickClaudeModel(request.messages ?? [], aiSettings()));
  if ('error' in provider) {
    send({ type: 'error', message: provider.error });
    return;
  }
  const abort = new AbortController();
  const sendUnlessCancelled = (event: AiChatEvent) => {
    if (!abort.signal.aborted) send(event);
  };
  const run = { provider, abort, pendingTools: new PendingTools(), send: sendUnlessCancelled };
  aiRuns.set(runId, run);
  await runAiChat(run, request);
  aiRuns.delete(runId);
}

function cancelRun(runId: string): void {
  const run = aiRuns.get(runId);
  aiRuns.delete(runId);
  // Both steps are needed: the signal ends a model request under way, while settling the calls
  // wakes a loop that waits for a tool, which then sees the signal and leaves.
  run?.abort.abort();
  run?.pendingTools.cancel();
}
