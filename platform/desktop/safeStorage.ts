import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type * as Electron from 'electron';
import { systemFolder } from './systemFolders';

const cipher = 'aes-256-gcm';
const keyFile = () => join(systemFolder('userData'), 'safe-storage.key');

/**
 * Stands where the system's key storage would: the key lies in a file that only this user may read,
 * so it guards copies of the encrypted files, not the account itself.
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

function storedKey(): Buffer {
  mkdirSync(systemFolder('userData'), { recursive: true });
  try {
    writeFileSync(keyFile(), randomBytes(32), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  }
  return readFileSync(keyFile());
}
