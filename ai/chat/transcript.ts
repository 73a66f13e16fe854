import { asList, asObject, stringOr } from '../../base/json';
import type { AiChatMessage, AiImage } from '../../bridge/aiRecords';
import { readStoredJson, writeStoredJson } from '../../ui/storedJson';

export interface AuthorPrompt {
  readonly role: 'user';
  readonly id: number;
  readonly text: string;
  /** Kept in memory only. */
  readonly images?: readonly AiImage[];
}

export interface AssistantReply {
  readonly role: 'assistant';
  readonly id: number;
  readonly text: string;
  /** A label for each finished tool call. */
  readonly steps: readonly string[];
}

export type AiTranscriptEntry = AuthorPrompt | AssistantReply;

export interface Conversation {
  readonly entries: readonly AiTranscriptEntry[];
  /** What the model is told of it. */
  readonly history: readonly AiChatMessage[];
}

const emptyConversation: Conversation = { entries: [], history: [] };

const storageKey = (key: string) => `kelvra-ai-chat:${key}`;

let lastId = 0;

/** Tells an entry from all others for as long as the program runs. */
export function newEntryId(): number {
  lastId += 1;
  return lastId;
}

/** The conversation that was stored for a project; an empty one when it can't be read. */
export function loadConversation(key: string): Conversation {
  const entries: AiTranscriptEntry[] = [];
  for (const stored of asList(readStoredJson(storageKey(key)))) {
    const { role, text, steps } = asObject(stored);
    if (role !== 'user' && role !== 'assistant') continue;
    if (typeof text !== 'string') return emptyConversation;
    const entry = { id: newEntryId(), text };
    if (role === 'user') entries.push({ role, ...entry });
    else entries.push({ role, ...entry, steps: asList(steps).map((step) => stringOr(step)) });
  }
  return { entries, history: toHistory(entries) };
}

/** A prompt of pictures alone leaves nothing to tell later, and models refuse empty entries. */
export function toHistory(entries: readonly AiTranscriptEntry[]): AiChatMessage[] {
  return entries.filter(({ text }) => text.trim() !== '').map(({ role, text }) => ({ role, text }));
}

export function storeConversation(key: string, { entries }: Conversation): void {
  const stored = entries.map((entry) =>
    entry.role === 'user'
      ? { role: entry.role, text: entry.text }
      : { role: entry.role, text: entry.text, steps: entry.steps },
  );
  writeStoredJson(storageKey(key), stored);
}
