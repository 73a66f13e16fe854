import { asObject, type JsonObject, stringOr } from '../../base/json';
import { useProjectStore } from '../../document/store/projectStore';
import { readStoredJson, writeStoredJson } from '../../ui/storedJson';
import { projectKey } from '../projectKey';

const maxSummaryLength = 240;

function storageKey(): string | undefined {
  const key = projectKey(useProjectStore.getState().project);
  return key && `kelvra-ai-notes:${key}`;
}

/** What each part that the assistant built is for, by the part's label. */
export function readAiNotes(): JsonObject {
  const key = storageKey();
  return key === undefined ? {} : asObject(readStoredJson(key));
}

/** Keeps a sentence about a part; without one, the part's note goes. */
export function writeAiNote(part: string, summary: unknown): void {
  const key = storageKey();
  if (key === undefined) return;
  const text = stringOr(summary).trim().slice(0, maxSummaryLength);
  const notes = new Map(Object.entries(readAiNotes()));
  if (text) notes.set(part, text);
  else notes.delete(part);
  writeStoredJson(key, Object.fromEntries(notes));
}
