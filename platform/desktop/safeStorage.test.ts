/*
 * Checks that text encrypted in one run can be decrypted in the next, with the key in a keyring or
 * in a file. A shell script named secret-tool plays the keyring, and each test has its own folder
 * for it and for the state.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-keys-'));
  mkdirSync(join(folder, 'bin'));
  vi.stubEnv('XDG_STATE_HOME', join(folder, 'state'));
  // Comes first in the path, so that the script is found before an installed secret-tool.
  vi.stubEnv('PATH', join(folder, 'bin') + delimiter + process.env.PATH);
  vi.spyOn(process, 'platform', 'get').mockReturnValue('linux');
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

/** A run of the program, which knows nothing of the one before. */
async function startAnew() {
  // Drops the key that the module keeps in memory, so the next import must fetch it from where it
  // was stored.
  vi.resetModules();
  return (await import('./safeStorage')).safeStorage;
}

test.each([
  ['the keyring holds the key', `case $1 in store) cat > "$0.key";; *) cat "$0.key";; esac`, false],
  ['a file holds the key where no keyring answers', 'exit 1', true],
])('%s, for later runs too', async (_case, keyring, hasFile) => {
  const program = join(folder, 'bin', 'secret-tool');
  writeFileSync(program, `#!/bin/sh\n${keyring}\n`, { mode: 0o755 });
  const encrypted = (await startAnew()).encryptString('token');
  expect(encrypted.toString('latin1')).not.toContain('token');
  expect((await startAnew()).decryptString(encrypted)).toBe('token');
  expect(existsSync(join(folder, 'state'))).toBe(hasFile);
  // 32 key bytes in base64 take 11 groups of 4 characters, which is 44.
  if (!hasFile) expect(readFileSync(`${program}.key`, 'utf8')).toHaveLength(44);
});
