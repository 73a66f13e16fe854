/*
 * Checks the session store against a fake shell and a real file in a temporary user folder. Tokens
 * go in through `storeSession` and come out through `getSessionToken`, while the folder's content
 * shows whether anything reached the disk. The store keeps a token in memory between tests, so
 * each one starts with a clear.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { app, safeStorage } from 'electron';
import { beforeEach, expect, test, vi } from 'vitest';
import { clearStoredSession, getSessionToken, storeSession } from './sessionStorage';

vi.mock('electron', async () => (await import('./testing')).fakeShell());
const log = vi.spyOn(console, 'error').mockImplementation(() => {});
const folder = app.getPath('userData');
const file = join(folder, 'kelvra-session.bin');

beforeEach(clearStoredSession);

test('keeps the token encrypted, until it is cleared', () => {
  storeSession('secret-token');
  expect(getSessionToken()).toBe('secret-token');
  expect(readFileSync(file, 'latin1')).not.toContain('secret');
  clearStoredSession();
  expect(getSessionToken()).toBeUndefined();
  expect(readdirSync(folder)).toEqual([]);
});

test('a token is kept from every service but its own', () => {
  const session = JSON.stringify({ service: 'https://elsewhere.example/api', token: 'theirs' });
  writeFileSync(file, safeStorage.encryptString(session));
  expect(getSessionToken()).toBeUndefined();
  // The file stays: reading ignores the token of another service but does not delete it.
  expect(readdirSync(folder)).toHaveLength(1);
});

test.each([
  ['the author does not stay signed in', () => storeSession('token', false)],
  [
    'there is no key storage',
    () => {
      vi.mocked(safeStorage.isEncryptionAvailable).mockReturnValueOnce(false);
      storeSession('token');
    },
  ],
  [
    'the key storage has a password that everybody knows',
    () => {
      vi.mocked(safeStorage.getSelectedStorageBackend).mockReturnValueOnce('basic_text');
      // Both answers are needed, since the backend's name is looked at only on Linux.
      vi.spyOn(process, 'platform', 'get').mockReturnValueOnce('linux');
      storeSession('token');
    },
  ],
])('keeps the token in memory only when %s', (_case, store) => {
  // This file must go even though the new token is never written, or an older session could come
  // back on the next run.
  writeFileSync(file, 'an older session');
  store();
  expect(getSessionToken()).toBe('token');
  expect(readdirSync(folder)).toEqual([]);
});

test('a session that cannot be written takes the older one away', () => {
  storeSession('older');
  // Throws once, when the older session is already cleared, so neither token may be left.
  vi.mocked(safeStorage.encryptString).mockImplementationOnce(() => {
    throw new Error('locked');
  });
  storeSession('newer');
  expect(getSessionToken()).toBeUndefined();
  expect(log).toHaveBeenCalledWith('[auth] could not persist session:', new Error('locked'));
});
