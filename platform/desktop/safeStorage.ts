import { spawnSync } from 'node:child_process';
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type * as Electron from 'electron';
import { programName, systemFolder } from './systemFolders';

const cipher = 'aes-256-gcm';
const keyLength = 32;
/** An author may have to unlock it first. */
const keyringLimitMs = 30_000;
const stateFolder = process.env.XDG_STATE_HOME ?? join(systemFolder('home'), '.local', 'state');

/**
 * Encrypts with a key from the system's keyring. Without one, the key lies in a file that only this
 * user may read, in another folder than what it protects: copies of either are worth nothing.
 */
export const safeStorage: Pick<
  Electron.SafeStorage,
  'isEncryptionAvailable' | 'encryptString' | 'decryptString'
> = {
  isEncryptionAvailable: () => true,

  encryptString(text) {
    const nonce = randomBytes(12);
    const encryption = createCipheriv(cipher, storedKey(), nonce);
    const body = Buffer.concat([encryption.update(text, 'utf8'), encryption.final()]);
    return Buffer.concat([nonce, encryption.getAuthTag(), body]);
  },

  decryptString(encrypted) {
    const decryption = createDecipheriv(cipher, storedKey(), encrypted.subarray(0, 12));
    decryption.setAuthTag(encrypted.subarray(12, 28));
    const text = [decryption.update(encrypted.subarray(28)), decryption.final()];
    return Buffer.concat(text).toString('utf8');
  },
};

let key: Buffer | undefined;

function storedKey(): Buffer {
  key ??= keyFromKeyring() ?? keyFromFile();
  return key;
}

const keyringEntry = ['application', programName, 'purpose', 'safe-storage'];

function keyFromKeyring(): Buffer | undefined {
  const found = askKeyring(['lookup', ...keyringEntry]);
  if (found) return Buffer.from(found, 'base64');
  const fresh = randomBytes(keyLength).toString('base64');
  const label = `--label=${programName}`;
  if (askKeyring(['store', label, ...keyringEntry], fresh) === undefined) return undefined;
  return Buffer.from(fresh, 'base64');
}

/** Gives what the keyring says; undefined where there is none, or it stays locked. */
function askKeyring(request: readonly string[], input?: string): string | undefined {
  if (process.platform !== 'linux') return undefined;
  const options = { input, encoding: 'utf8', timeout: keyringLimitMs } as const;
  const { status, stdout } = spawnSync('secret-tool', request, options);
  return status === 0 ? stdout.trim() : undefined;
}

function keyFromFile(): Buffer {
  const file = join(stateFolder, programName, 'safe-storage.key');
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  try {
    writeFileSync(file, randomBytes(keyLength), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  }
  return readFileSync(file);
}
