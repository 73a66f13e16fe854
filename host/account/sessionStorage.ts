import { readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { app, safeStorage } from 'electron';
import { consoleBaseUrl } from '../consoleAddress';
import { hasKeyStorage } from './keyStorage';

const sessionFile = () => join(app.getPath('userData'), 'kelvra-session.bin');

/** Only the service that gave out a token gets to see it. */
interface StoredSession {
  readonly service: string;
  readonly token: string;
}

/** The session of an author who signs in for this run only, or whose machine has no key storage. */
let passingToken: string | undefined;

/** Replaces the session. What can't be stored is logged, and the author is then signed out. */
export function storeSession(token: string, keepSignedIn = true): void {
  clearStoredSession();
  try {
    if (!keepSignedIn || !hasKeyStorage()) passingToken = token;
    else {
      const session: StoredSession = { service: consoleBaseUrl, token };
      const encrypted = safeStorage.encryptString(JSON.stringify(session));
      writeFileSync(sessionFile(), encrypted, { mode: 0o600 });
    }
  } catch (error) {
    console.error('[auth] could not persist session:', error);
    clearStoredSession();
  }
}

export function readStoredSession(): string | undefined {
  if (passingToken) return passingToken;
  try {
    const stored = safeStorage.decryptString(readFileSync(sessionFile()));
    const { service, token } = JSON.parse(stored) as Partial<StoredSession>;
    return service === consoleBaseUrl && token ? token : undefined;
  } catch {
    return undefined;
  }
}

/** The session token for every request on the author's behalf. Read it afresh for each one. */
export const getSessionToken = readStoredSession;

export function clearStoredSession(): void {
  passingToken = undefined;
  try {
    rmSync(sessionFile(), { force: true });
  } catch {
    emptySessionFile();
  }
}

/** A folder may refuse to give up a file whose content is still ours to wipe. */
function emptySessionFile(): void {
  try {
    truncateSync(sessionFile());
  } catch {}
}
