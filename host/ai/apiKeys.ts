import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { app, safeStorage } from 'electron';
import { hasKeyStorage } from '../account/keyStorage';
import { writeOwnFile } from '../files/writeOwnFile';
import { aiSettings } from './settings';

/** The provider comes from the page, and must stay a part of one file name. */
const keyFile = (provider: string) =>
  join(app.getPath('userData'), `kelvra-ai-${encodeURIComponent(provider)}.bin`);

/** The author's own key for a provider: from the settings, else as it was saved. */
export function readAiKey(provider: string): string | undefined {
  const { key } = aiSettings();
  if (key) return key;
  try {
    if (!hasKeyStorage()) return undefined;
    return safeStorage.decryptString(readFileSync(keyFile(provider))).trim() || undefined;
  } catch {
    return undefined;
  }
}

export function saveAiKey(provider: string, key: string): void {
  if (!hasKeyStorage()) {
    throw new Error('OS key storage is unavailable; set KELVRA_AI_KEY instead');
  }
  writeOwnFile(keyFile(provider), safeStorage.encryptString(key));
}

export function clearAiKey(provider: string): void {
  try {
    rmSync(keyFile(provider), { force: true });
  } catch {}
}
